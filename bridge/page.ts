// Runs in every page before its own scripts; only the application's page gets the bridge objects.
import { startPlatform } from '../platform/page/start'
import type { PageSettings } from '../platform/page-settings'
import { installBridge } from './install'

/** Written in front of this script by the main side. */
declare const platformSettings: PageSettings

const platform = startPlatform(platformSettings)
if (platform) installBridge(platform, window)
