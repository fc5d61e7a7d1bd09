// A finished film with its voice and music mixed into one file.

import path from 'node:path'
import { defaultError } from '../../../common/errors'
import type { CloneMixRequest } from '../../../common/records/clone'
import { desktop } from '../../core/desktop'
import { dialogs } from '../../core/dialogs'
import { safeFileName } from '../../core/safe-name'
import { downloadFile } from '../../media/download'
import { copyIntoPlace } from '../../media/export-files'
import { mediaInput } from '../../media/media-input'
import { probeMedia } from '../../media/probe'
import { runFfmpegBuffered } from '../../media/run-ffmpeg'
import { ensureWorkDir, inWorkFolder } from '../../media/work-folders'
import { downloadSourceVideo } from './source-video'

const SHORTEST_SEC = 0.1
/** As a player does it: a voice on one channel is as loud on both. Left alone, it would take the music's stereo with it. */
const STEREO = 'pan=stereo|FL=FL+FC|FR=FR+FC'

interface Track {
  path: string
  gain: number
  startSec: number
}

export async function exportMix(
  request: CloneMixRequest,
): Promise<{ cancelled: true } | { cancelled: false; saved: string }> {
  if (!request?.videoUrl) throw defaultError('暂无可下载的成片')
  const name = safeFileName(request.filename, '复刻成片.mp4')
  const saved = request.passing ? path.join(await ensureWorkDir(), name) : await choosePlace(name)
  if (!saved) return { cancelled: true }
  await inWorkFolder(async (folder) => {
    const video = path.join(folder, 'video.mp4')
    await downloadSourceVideo(request.videoUrl, video, request.filename)
    const tracks = await downloadTracks(request.tracks ?? [], folder)
    const film = tracks.length ? await mix(video, tracks, request.durationSec, path.join(folder, 'mixed.mp4')) : video
    await copyIntoPlace(film, saved)
  })
  return { cancelled: false, saved }
}

function choosePlace(name: string): Promise<string | undefined> {
  const filters = [{ name: 'MP4 视频', extensions: ['mp4'] }]
  return dialogs.chooseSavePath({ title: '保存复刻成片', folder: desktop().folders.downloads, name, filters })
}

async function downloadTracks(wanted: CloneMixRequest['tracks'], folder: string): Promise<Track[]> {
  const tracks: Track[] = []
  for (const { url, name, gain, startSec } of wanted) {
    if (!url || !(gain > 0)) continue
    const target = path.join(folder, `track-${tracks.length}`)
    await downloadFile(url, target, { name })
    tracks.push({ path: target, gain, startSec: Math.max(0, startSec || 0) })
  }
  return tracks
}

async function mix(video: string, tracks: Track[], wantedSec: number, output: string): Promise<string> {
  const seconds = wantedSec > 0 ? wantedSec : (await probeMedia(video)).duration
  const length = String(Math.max(SHORTEST_SEC, seconds))
  const inputs = tracks.flatMap((track) => ['-ss', String(track.startSec), '-t', length, ...mediaInput(track.path)])
  const voices = tracks.map(
    ({ gain }, index) =>
      `[${index + 1}:a:0]${STEREO},volume=${gain.toFixed(4)},atrim=0:${length},asetpts=PTS-STARTPTS[track${index}]`,
  )
  const labels = tracks.map((_track, index) => `[track${index}]`).join('')
  const mixed = `${labels}amix=inputs=${tracks.length}:duration=longest:dropout_transition=0:normalize=0[mixed]`
  await runFfmpegBuffered([
    ...['-y', '-v', 'error', ...mediaInput(video), ...inputs, '-filter_complex', [...voices, mixed].join(';')],
    ...['-map', '0:v:0', '-map', '[mixed]', '-c:v', 'copy', '-c:a', 'aac', '-b:a', '192k'],
    ...['-t', length, '-movflags', '+faststart', output],
  ])
  return output
}
