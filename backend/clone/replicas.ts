import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import type { Service } from '../base/service'
import type { CloneRow, CloneSound } from '../base/state'
import { pathOf, secondsOf } from '../drive/files'
import { binOutputs } from '../drive/outputs'
import { addEntry, projectRoots } from '../drive/projects'
import { eraseFiles } from '../drive/purge'
import { listen } from '../remix/recognition'
import { joinSound, replicate, splitSound } from '../studio/replica'
import { type Speaker, speak, speakerLike } from '../studio/speech'

const QUEUE_SECONDS = 2
const WORK_SECONDS = 8

export const lengthOf = (service: Service, segmentIds: readonly number[]): number =>
  segmentIds.reduce((sum, id) => sum + secondsOf(service, id), 0)
export const sourceSeconds = (service: Service, { request, sourceSeconds: known }: CloneRow): number =>
  known ?? lengthOf(service, request.sourceSegmentCloudFileIds)

async function newSpeaker(service: Service, { request }: CloneRow): Promise<Speaker | undefined> {
  if (request.userVoiceId) return service.state.voices.get(request.userVoiceId)?.speaker
  const sample = pathOf(service, request.voiceCloudFileId)
  return sample ? speakerLike(service.programs, sample) : undefined
}

/** The tracks that the player mixes: the source's sound, its halves, and the new voice. */
async function makeSounds(service: Service, row: CloneRow, work: string) {
  const { programs } = service
  const { sourceSegmentCloudFileIds, originAudioCloudFileId } = row.request
  const sources = originAudioCloudFileId ? [originAudioCloudFileId] : sourceSegmentCloudFileIds
  const files = sources.flatMap((id) => pathOf(service, id) ?? [])
  const sounds: Partial<Record<CloneSound, string>> = {}
  if (await joinSound(programs, files, path.join(work, 'origin.mp3'))) {
    sounds.origin = path.join(work, 'origin.mp3')
    sounds.vocal = path.join(work, 'vocal.mp3')
    sounds.accompaniment = path.join(work, 'accompaniment.mp3')
    await splitSound(programs, sounds.origin, sounds.vocal, sounds.accompaniment)
  }
  const speaker = await newSpeaker(service, row)
  if (speaker) {
    sounds.voice = path.join(work, 'voice.mp3')
    const lines = listen(sourceSeconds(service, row) * 1000).map((line) => line.text)
    await speak(programs, [{ text: lines.join('。'), speaker, target: sounds.voice }])
  }
  return sounds
}

async function makeFilm(service: Service, row: CloneRow, sound: string | undefined, target: string) {
  const { ratio, resolution, audio, sourceSegmentCloudFileIds, media } = row.request
  const plan = {
    segments: sourceSegmentCloudFileIds.flatMap((id) => pathOf(service, id) ?? []),
    pictures: media.flatMap(({ cloudFileId }) => pathOf(service, cloudFileId) ?? []),
    ratio,
    resolution,
    seconds: sourceSeconds(service, row),
    sound: audio ? sound : undefined,
  }
  await replicate(service.programs, plan, target)
}

async function make(service: Service, row: CloneRow, work: string): Promise<void> {
  const { state, keeper, objects } = service
  const made = await makeSounds(service, row, work)
  const target = path.join(work, 'replica.mp4')
  await makeFilm(service, row, made.origin, target)

  const sounds: CloneRow['sounds'] = {}
  for (const [sound, file] of Object.entries(made) as [CloneSound, string][])
    sounds[sound] = await keeper.put(row, file)
  const file = await keeper.keep(row, target)
  if (!state.clones.get(row.id)) return objects.remove([file.objectKey, ...Object.values(sounds)])
  const { cloneFolderId: parentId } = projectRoots(state, row.request.catalogId)
  const name = `爆款复刻_${row.id}.mp4`
  const entry = addEntry(state, { enterpriseId: row.enterpriseId, parentId, name, uploadType: 1, file })
  if (row.recycled) binOutputs(state, [entry.id], true)
  updateClone(service, row, { status: 2, sounds, resultFileId: entry.id })
}

export const updateClone = ({ state }: Service, row: CloneRow, changes: Partial<CloneRow>) =>
  state.clones.update(row, { ...changes, updateTime: new Date().toISOString() })

export function runClone(service: Service, row: CloneRow): void {
  service.later(QUEUE_SECONDS, () => updateClone(service, row, { status: 1 }))
  service.later(QUEUE_SECONDS + WORK_SECONDS, async () => {
    const work = await service.objects.draft()
    await mkdir(work)
    try {
      await make(service, row, work)
    } catch (failure) {
      service.log(`Replica ${row.id} could not be made: ${failure}`)
      updateClone(service, row, { status: 3 })
    } finally {
      await service.objects.discard(work)
    }
  })
}
export function resumeClones(service: Service): void {
  for (const row of service.state.clones.where(({ status }) => status < 2)) runClone(service, row)
}

export async function removeClones(service: Service, rows: CloneRow[]): Promise<void> {
  const { state, store, objects } = service
  state.clones.remove(rows)
  const films = rows.map((row) => row.resultFileId)
  await eraseFiles(service, rows[0]?.enterpriseId ?? 0, films)
  await store.flush()
  await objects.remove(rows.flatMap((row) => Object.values(row.sounds)))
}

export function binClones(service: Service, rows: CloneRow[], recycled: boolean): void {
  for (const row of rows) updateClone(service, row, { recycled })
  const films = rows.map((row) => row.resultFileId)
  binOutputs(service.state, films, recycled)
}
