/*
 * Holds the default theme as one object of plain strings and takes the type of every theme from
 * it. The brand shades are computed once, when the module loads, from the same function that
 * applyTheme uses, so both agree as long as the primary colour is the default. The remaining
 * values are written out by hand and do not follow a change of the brand colour, the gradients and
 * tinted shadows among them.
 */
import { BRAND_PRIMARY_COLOR, deriveBrandPalette } from './brand-palette'

/**
 * Called without an argument, so it starts from BRAND_PRIMARY_COLOR, the same value that
 * brand.primary holds below.
 */
const palette = deriveBrandPalette()

/** Every value is a CSS value. */
export const DEFAULT_THEME_TOKENS = {
  brand: {
    primary: BRAND_PRIMARY_COLOR,
    primaryHover: palette.primaryHover,
    primaryLight: palette.primaryLight,
    primaryMuted: palette.primaryMuted,
    primarySoft: palette.primarySoft,
    tint: palette.tint,
    gradient: 'linear-gradient(180deg, #12d2db 0%, #00c8d2 100%)',
    gradientHover: 'linear-gradient(180deg, #35dde5 0%, #1bd3dc 100%)',
    gradientSoft: 'linear-gradient(180deg, #e9f8f9 0%, #dcf3f5 100%)',
    // Ends white, since Windows paints the caption buttons on white.
    titlebarGradient: 'linear-gradient(90deg, #e2f6f7 0, #ffffff 360px)',
  },
  danger: { primary: '#E53E3E', hover: '#C53030' },
  success: { primary: '#38A169' },
  text: {
    primary: '#333333',
    secondary: '#666666',
    tertiary: '#999999',
    placeholder: '#CBD5E1',
    navInactive: BRAND_PRIMARY_COLOR,
  },
  border: { default: '#E2E8F0', brandSubtle: palette.borderBrandSubtle },
  surface: {
    canvas: '#F5F7FA',
    card: '#FFFFFF',
    white: '#FFFFFF',
    muted: 'rgba(0, 200, 210, 0.06)',
    contentGradient: '#F5F7FA',
    meshGradient: '#F5F7FA',
  },
  glass: {
    shellBg: 'rgba(255, 255, 255, 0.48)',
    panelBg: 'rgba(255, 255, 255, 0.72)',
    panelBorder: 'rgba(255, 255, 255, 0.55)',
    blur: '20px',
  },
  scrollbar: { size: '6px', thumb: 'rgba(0, 0, 0, 0.18)', thumbHover: 'rgba(0, 0, 0, 0.28)', track: 'transparent' },
  toggle: { off: '#CBD5E1' },
  radius: { sm: '10px', md: '12px', lg: '16px', xl: '30px', navActive: '12px' },
  shadow: {
    card: '0 10px 36px rgba(0, 200, 210, 0.08), 0 2px 8px rgba(100, 116, 150, 0.04)',
    soft: '0 4px 20px rgba(0, 200, 210, 0.06)',
    elevated: '0 14px 44px rgba(0, 200, 210, 0.1), 0 4px 14px rgba(100, 116, 150, 0.05)',
    topBar: '0 4px 20px rgba(0, 0, 0, 0.06)',
  },
  spacing: { page: '32px', cardGap: '24px' },
}

/**
 * Taken from the object, so a key added there becomes required in other themes too. Without "as
 * const" the values are typed as string, which lets a theme hold other colours.
 */
export type ThemeTokens = typeof DEFAULT_THEME_TOKENS
