// The H.264 encoders of graphics hardware: which the machine offers, with which settings, and whether they really work.
import { loadEncoderListing } from '../h264-encoders'
import { type RenderProfile, seekFriendlyGopArgs } from './profiles'
import { type RenderRun, runWatched } from './run-render'

const HARDWARE_PRIORITY: Record<string, string[]> = {
  darwin: ['h264_videotoolbox'],
  win32: ['h264_nvenc', 'h264_qsv', 'h264_amf'],
}
const PREFLIGHT_TIMEOUT_MS = 10_000

export interface HardwareChoice {
  encoder: string
  args: string[]
}

export function hardwareArgs(encoder: string, profile: RenderProfile, bitrateArgs: readonly string[]): string[] {
  const light = profile.name === 'preview' || profile.encodeSpeed === 'fast'
  const settings = (): string[] => {
    switch (encoder) {
      case 'h264_videotoolbox':
        if (profile.name === 'preview') return ['-q:v', '50', '-realtime', '1']
        return ['-q:v', light ? '55' : '72']
      case 'h264_nvenc': {
        const quality = light
          ? ['p1', '-tune', 'll', '-rc', 'vbr', '-cq', '28']
          : ['p4', '-tune', 'hq', '-rc', 'vbr', '-cq', '20']
        return ['-preset', ...quality, ...(bitrateArgs.length ? [] : ['-b:v', '0'])]
      }
      case 'h264_qsv':
        return light ? ['-preset', 'veryfast', '-global_quality', '28'] : ['-preset', 'medium', '-global_quality', '20']
      default: {
        const quantizer = light ? '28' : '20'
        return ['-quality', light ? 'speed' : 'quality', '-rc', 'cqp', '-qp_i', quantizer, '-qp_p', quantizer]
      }
    }
  }
  return ['-c:v', encoder, ...settings(), ...bitrateArgs]
}

/** Encoders that failed once are not tried again before the next start. */
const unavailableHardware = new Set<string>()
export const markHardwareUnavailable = (encoder: string): void => void unavailableHardware.add(encoder)

/** In the order in which they are to be tried. */
export async function hardwareChoices(
  profile: RenderProfile,
  platform: string = process.platform,
): Promise<HardwareChoice[]> {
  const candidates = (HARDWARE_PRIORITY[platform] ?? []).filter((encoder) => !unavailableHardware.has(encoder))
  if (!candidates.length) return []
  const listed = new Set((await loadEncoderListing()).split(/\s+/))
  return candidates
    .filter((encoder) => listed.has(encoder))
    .map((encoder) => ({
      encoder,
      args: [...hardwareArgs(encoder, profile, profile.bitrateArgs), ...seekFriendlyGopArgs(profile.fps)],
    }))
}

const hardwarePreflightResults = new Map<string, Promise<boolean>>()

/** Whether a short test encode works; a listed encoder may lack its device or driver. Each setting is tested once. */
export function preflightHardwareEncoder({ encoder, args }: HardwareChoice, profile: RenderProfile): Promise<boolean> {
  const { width, height, fps } = profile
  const key = `${encoder}|${width}x${height}@${fps}|${args.join(' ')}`
  const known = hardwarePreflightResults.get(key)
  if (known) return known
  const result = testEncode(encoder, args, profile)
  hardwarePreflightResults.set(key, result)
  return result
}

async function testEncode(encoder: string, args: string[], { width, height, fps }: RenderProfile): Promise<boolean> {
  const picture = ['-f', 'lavfi', '-i', `color=c=black:s=${width}x${height}:d=0.2:r=${fps}`, '-frames:v', '2']
  const usable = ({ code, ended }: RenderRun) => code === 0 && !ended
  const refusal = `硬件编码器 ${encoder} 预检未通过`
  let complaint: string
  try {
    const limit = { timeoutMs: PREFLIGHT_TIMEOUT_MS }
    const run = await runWatched([...picture, ...args, '-an', '-f', 'null', '-'], limit, (ended) =>
      usable(ended) ? undefined : refusal,
    )
    if (usable(run)) return true
    complaint = run.stderr.trim().split('\n').slice(-3).join(' / ')
  } catch (failure) {
    complaint = String(failure)
  }
  console.warn(`[mix-export] ${refusal}，本次导出改用 CPU 编码：${complaint}`)
  return false
}
