import type { ShotReply } from '../../../../common/records/remix'
import './reply-table.css'

/** The rewritten shots of a reply. Its heads are Chinese in every language, as the shots' names are. */
export const ReplyTable = ({ shots }: { shots: readonly ShotReply[] }) => (
  <table className="reply-table">
    <thead>
      <tr>
        <th>分镜号</th>
        <th>台词</th>
        <th>画面描述</th>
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
