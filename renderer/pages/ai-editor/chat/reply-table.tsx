/*
 * Lays out the shots of an answer as a table, one row for each in the given order, with all lines
 * of a shot joined by line breaks in one cell; the texts are drawn as plain text, so markup in
 * them shows literally.
 */
import type { ShotReply } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import './reply-table.css'

/** The rewritten shots of a reply. */
export function ReplyTable({ shots }: { shots: readonly ShotReply[] }) {
  const { t } = useI18n()
  return (
    <table className="reply-table">
      <thead>
        <tr>
          <th>{t('aiEditor.reply.shot')}</th>
          <th>{t('aiEditor.reply.lines')}</th>
          <th>{t('aiEditor.reply.picture')}</th>
        </tr>
      </thead>
      <tbody>
        {shots.map(({ shotName, lines, sceneDesc }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a reply never changes
          <tr key={index}>
            <td>{shotName}</td>
            <td>{lines.join('\n')}</td>
            <td>{sceneDesc}</td>
          </tr>
        ))}
      </tbody>
    </table>
  )
}
