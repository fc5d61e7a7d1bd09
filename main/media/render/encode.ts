// Encodes with the best encoder that works: the machine's hardware first, the processor otherwise.
import { FfmpegExecutionError } from '../ffmpeg-stderr'
import { hardwareChoices, markHardwareUnavailable, preflightHardwareEncoder } from './hardware-encoders'
import { type RenderProfile, seekFriendlyGopArgs } from './profiles'

/** "nvenc" stands for every hardware encoder. */
export type EncoderLabel = 'nvenc' | 'software'

const UNUSABLE =
  /unknown encoder|unrecognized option|option not found|cannot create|no capable devices|nvcuda|unsupported device|driver does not support|error while opening encoder|error encoding/i
const HARDWARE_NAME = /nvenc|videotoolbox|qsv|amf|cuda/i
const FILTER_GRAPH = /Parsed_|Failed to inject frame|Error reinitializing filters/i
const REFUSED_GRAPH_OPTION = /unrecognized option '[^'\n]*filter_complex/i

export const failureText = (failure: unknown): string => {
  if (failure instanceof FfmpegExecutionError) return `${failure.message}\n${failure.stderr}`
  return failure instanceof Error ? failure.message : String(failure)
}

/** An FFmpeg that does not know this way of handing over the filter graph. Says nothing about the encoder. */
export const isFilterScriptUnsupported = (failure: unknown): boolean => REFUSED_GRAPH_OPTION.test(failureText(failure))

export const isHardwareEncoderUnavailable = (failure: unknown): boolean => UNUSABLE.test(failureText(failure))

export function shouldFallbackToSoftware(failure: unknown): boolean {
  if (!(failure instanceof FfmpegExecutionError) || isFilterScriptUnsupported(failure)) return false
  return (
    isHardwareEncoderUnavailable(failure) || (HARDWARE_NAME.test(failure.stderr) && !FILTER_GRAPH.test(failure.stderr))
  )
}

/**
 * Makes a film with the best encoder that works, and answers which that was. `encode` makes the whole of it with the
 * encoder's arguments: pictures of two encoders can't stand in one film.
 */
export async function encodeWithBest(
  profile: RenderProfile,
  encode: (encoderArgs: readonly string[], encoder: EncoderLabel) => Promise<unknown>,
): Promise<EncoderLabel> {
  const degraded: string[] = []
  for (const choice of await hardwareChoices(profile)) {
    if (!(await preflightHardwareEncoder(choice, profile))) {
      markHardwareUnavailable(choice.encoder)
      continue
    }
    try {
      await encode(choice.args, 'nvenc')
      return 'nvenc'
    } catch (failure) {
      if (!shouldFallbackToSoftware(failure)) throw failure
      markHardwareUnavailable(choice.encoder)
      degraded.push(choice.encoder)
      console.warn(`[mix-export] 硬件编码器 ${choice.encoder} 编码失败，改用 CPU 重编：`, (failure as Error).message)
    }
  }

  try {
    // Without scene cuts no key frames come between the regular ones.
    await encode([...profile.softwareArgs, ...seekFriendlyGopArgs(profile.fps), '-sc_threshold', '0'], 'software')
    return 'software'
  } catch (failure) {
    if (!degraded.length || !(failure instanceof FfmpegExecutionError)) throw failure
    const message = `${failure.message}（已从 ${degraded.join('/')} 自动降级到 CPU 编码，仍然失败）`
    throw new FfmpegExecutionError(message, failure.stderr)
  }
}
