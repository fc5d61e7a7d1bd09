import { ToggleSwitch, type ToggleSwitchProps } from './choices'

/** The switch of dense settings, a little smaller than the usual one. */
export const SettingsSwitch = (props: Omit<ToggleSwitchProps, 'className'>) => (
  <ToggleSwitch {...props} className="toggle--settings" />
)
