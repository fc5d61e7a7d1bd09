/*
 * Draws the heading of the asset panel with its sort menu, refresh button and upload menu. It
 * keeps no state: the sort order lives in the object from `useAssetOrder`, whose `choose` is
 * called with the picked field, and the other actions go straight to the callbacks of the owner.
 */
import { ArrowDownWideNarrow, ArrowUpWideNarrow, RefreshCw, Upload } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { ImportHoverMenu } from '../../../library/grid/import-menu'
import { Button, IconButton } from '../../../ui/kit/button'
import { Menu, MenuItem } from '../../../ui/kit/menu'
import { MY_ASSETS_SORT_OPTIONS, type useAssetOrder } from './use-asset-order'

interface AssetsHeadProps {
  order: ReturnType<typeof useAssetOrder>
  /**
   * Reaches only the upload menu and its button. Sorting stays possible, and refreshing has its
   * own flag, `canRefresh`.
   */
  disabled: boolean
  canRefresh: boolean
  onRefresh: () => void
  onPickFiles: () => void
  onPickFolders: () => void
}

/**
 * `uploads` gathers the props not named here, at present the two pick callbacks, and spreads them
 * onto `ImportHoverMenu`; a prop added to the interface lands there too unless it is taken out.
 */
export function AssetsHead({ order, disabled, canRefresh, onRefresh, ...uploads }: AssetsHeadProps) {
  const { t } = useI18n()
  // Marks the direction on the chosen field only; the other entries get an empty span with the
  // same classes in its place.
  const OrderIcon = order.order === 'near-far' ? ArrowDownWideNarrow : ArrowUpWideNarrow
  return (
    <header className="easy-mix-assets__head">
      <h2>{t('mixCloud.title.myAssets')}</h2>
      <Menu
        label={t('mixMatToolbar.sort')}
        align="end"
        data-testid="easy-mix-my-assets-sort-menu"
        trigger={
          <IconButton label={t('mixMatToolbar.sort')} data-testid="easy-mix-my-assets-sort">
            <ArrowDownWideNarrow className="i" />
          </IconButton>
        }
      >
        {MY_ASSETS_SORT_OPTIONS.map(({ field, labelKey }) => (
          <MenuItem
            key={field}
            icon={field === order.field ? <OrderIcon className="i i-14" /> : <span className="i i-14" />}
            data-testid={`easy-mix-my-assets-sort-${field}`}
            onSelect={() => order.choose(field)}
          >
            {t(labelKey)}
          </MenuItem>
        ))}
      </Menu>
      <IconButton
        label={t('common.refresh')}
        disabled={!canRefresh}
        data-testid="easy-mix-my-assets-refresh"
        onClick={onRefresh}
      >
        <RefreshCw className="i" />
      </IconButton>
      <ImportHoverMenu disabled={disabled} {...uploads}>
        <Button
          variant="soft"
          size="sm"
          aria-haspopup="menu"
          disabled={disabled}
          data-testid="easy-mix-my-assets-upload"
        >
          <Upload className="i i-14" />
          {t('easyMixAssets.uploadAll')}
        </Button>
      </ImportHoverMenu>
    </header>
  )
}
