/*
 * Turns a set of theme tokens into CSS custom properties on the root element, from which the
 * page's styles can read them. The brand shades are derived anew from the one primary colour,
 * while the other values are copied from the tokens or fixed here. After the theme, the platform
 * is taken from the bridge on window, if there is one, and noted as a data attribute; Windows also
 * gets its title bar sizes.
 */
import type { Bridge } from '../../../bridge/objects'
import { deriveBrandPalette } from './brand-palette'
import { DEFAULT_THEME_TOKENS, type ThemeTokens } from './theme-tokens'

/**
 * Fixed, not derived: a theme with another brand colour keeps this text colour, so the two have to
 * be checked against each other for contrast.
 */
const ON_BRAND_TEXT = '#06282c'
/**
 * Also independent of the tokens, although it equals the default brand colour. Changing the brand
 * colour does not change it.
 */
const ACCENT_TEXT_PAINT = '#006f78'

/** Room on the right for the three caption buttons that Windows draws over the page. */
const WINDOWS_TITLE_BAR = { '--system-titlebar-height': '38px', '--win-titlebar-controls-width': '138px' }

/**
 * The keys are the contract with the stylesheets: renaming one here leaves its var() uses without
 * a value. Several names share one source, such as --accent-blue and --brand-primary, so they
 * can't differ within a theme.
 */
function cssVariables({
  brand,
  danger,
  success,
  text,
  border,
  surface,
  glass,
  scrollbar,
  toggle,
  radius,
  shadow,
  spacing,
}: ThemeTokens) {
  // Only brand.primary decides the shades. The tokens' own primaryHover, primaryLight, tint and
  // the like are not read here, nor are text.navInactive and border.brandSubtle, so changing those
  // in a theme has no effect on these variables.
  const palette = deriveBrandPalette(brand.primary)
  return {
    '--brand-primary-tint': palette.tint,
    '--brand-primary': palette.primary,
    '--brand-primary-on': ON_BRAND_TEXT,
    '--brand-sidebar-active': palette.sidebarActive,
    '--brand-primary-hover': palette.primaryHover,
    '--brand-primary-light': palette.primaryLight,
    '--brand-primary-muted': palette.primaryMuted,
    '--brand-primary-soft': palette.primarySoft,
    '--gradient-brand': brand.gradient,
    '--gradient-brand-hover': brand.gradientHover,
    '--gradient-brand-soft': brand.gradientSoft,
    '--gradient-titlebar': brand.titlebarGradient,
    '--gradient-primary-button': brand.gradient,
    '--gradient-primary-button-hover': brand.gradientHover,
    '--gradient-workbench-surface': surface.contentGradient,
    '--accent-blue': palette.primary,
    '--accent-sky': palette.primary,
    '--accent-sky-hover': palette.primaryHover,
    '--accent-sky-light': palette.primaryLight,
    '--color-danger': danger.primary,
    '--color-danger-hover': danger.hover,
    '--color-success': success.primary,
    '--text-primary': text.primary,
    '--text-secondary': text.secondary,
    '--text-tertiary': text.tertiary,
    '--text-placeholder': text.placeholder,
    '--text-nav-inactive': palette.primary,
    '--text-accent-deep': palette.primary,
    '--text-accent-deep-mid': palette.primaryHover,
    '--gradient-accent-text': ACCENT_TEXT_PAINT,
    '--surface-accent-soft': palette.primaryMuted,
    '--border-default': border.default,
    '--border-brand-subtle': palette.borderBrandSubtle,
    '--surface-canvas': surface.canvas,
    '--surface-card': surface.card,
    '--surface-white': surface.white,
    '--surface-muted': surface.muted,
    '--surface-content-gradient': surface.contentGradient,
    '--surface-mesh-gradient': surface.meshGradient,
    '--glass-shell-bg': glass.shellBg,
    '--glass-panel-bg': glass.panelBg,
    '--glass-panel-border': glass.panelBorder,
    '--glass-blur': glass.blur,
    '--glass-sidebar-bg': glass.shellBg,
    '--scrollbar-size': scrollbar.size,
    '--scrollbar-thumb': scrollbar.thumb,
    '--scrollbar-thumb-hover': scrollbar.thumbHover,
    '--scrollbar-track': scrollbar.track,
    '--toggle-off': toggle.off,
    '--radius-sm': radius.sm,
    '--radius-md': radius.md,
    '--radius-lg': radius.lg,
    '--radius-xl': radius.xl,
    '--radius-nav-active': radius.navActive,
    '--shadow-card': shadow.card,
    '--shadow-soft': shadow.soft,
    '--shadow-elevated': shadow.elevated,
    '--shadow-top-bar': shadow.topBar,
    '--space-page': spacing.page,
    '--space-card-gap': spacing.cardGap,
  }
}

export function applyTheme(tokens: ThemeTokens = DEFAULT_THEME_TOKENS): void {
  const root = document.documentElement
  const write = (variables: Record<string, string>) => {
    // Custom properties can be set only through setProperty, not by assigning to style. As inline
    // styles they win over ordinary :root rules, and a later call overwrites them name by name.
    for (const [name, value] of Object.entries(variables)) root.style.setProperty(name, value)
  }
  write(cssVariables(tokens))
  const { api }: Partial<Bridge> = window
  // Without a bridge, as in a plain browser page, the theme is already complete at this point and
  // only the platform's part is left out.
  if (!api?.platform) return
  root.dataset.platform = api.platform
  if (api.platform === 'win32') write(WINDOWS_TITLE_BAR)
}
