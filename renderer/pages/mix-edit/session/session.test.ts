import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testClip, testProject } from '../../../model/testing/small-project'
import { playbackSnapshotOf } from '../../../timeline/playback-snapshot-of'
import { EditorSession } from './editor-session'
import { Playback } from './playback'
import { Selection } from './selection'
import { TimelineOrders } from './timeline-orders'

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('window', new EventTarget())
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('the timeline sees every order, one after the other; of playheads only the last', () => {
  const orders = new TimelineOrders()
  const seen: string[] = []
  /** A timeline that is drawn as often as its props change. */
  const draw = () => {
    for (let props: object = {}; props !== orders.state; ) {
      props = orders.state
      const { textClipRenameRequest, subtitleEditRequest, editGestureEnd } = orders.state
      const told = `${textClipRenameRequest?.name}/${subtitleEditRequest?.segmentClipId}/${!!editGestureEnd}`
      if (seen.at(-1) !== told) seen.push(told)
      orders.seen(orders.state)
    }
  }
  orders.send('textClipRenameRequest', { clipId: 'a', name: 'one' })
  draw()
  orders.attach()
  orders.send('textClipRenameRequest', { clipId: 'a', name: 'two' })
  orders.send('subtitleEditRequest', { segmentClipId: 's', segmentKeywords: [] })
  orders.endGesture()
  orders.movePlayhead(1)
  orders.movePlayhead(2)
  draw()
  expect(seen).toEqual([
    'undefined/undefined/false',
    'one/undefined/false',
    'two/undefined/false',
    'two/s/false',
    'two/s/true',
  ])
  expect(orders.state.playheadRequest?.seconds).toBe(2)

  orders.send('textClipRenameRequest', { clipId: 'a', name: 'three' })
  orders.send('textClipRenameRequest', { clipId: 'a', name: 'of the last project' })
  orders.forget()
  draw()
  expect(orders.state.textClipRenameRequest).toBeUndefined()
})

test('the playhead follows the preview, but not what the preview says right after a seek', () => {
  const orders = new TimelineOrders()
  const playback = new Playback(orders)
  const drawn: number[] = []
  playback.registerSink((seconds) => drawn.push(seconds))
  const report = (seconds: number, forced = false) => {
    playback.reportTime(seconds, forced)
    return playback.state.playhead
  }
  vi.advanceTimersByTime(1000)
  expect(report(1)).toBe(1)
  vi.advanceTimersByTime(16)
  expect([report(1.016), report(1.5), report(1.51, true)]).toEqual([1, 1.5, 1.51])
  expect(drawn).toEqual([1, 1.016, 1.5, 1.51])
  // A snapshot from before the last picture must not pull the film back.
  playback.takePlayhead(1.4)
  expect(playback.state.playhead).toBe(1.51)

  playback.seek(0, false, 7)
  vi.advanceTimersByTime(200)
  expect(report(1.7)).toBe(7)
  vi.advanceTimersByTime(100)
  expect(report(7.1)).toBe(7.1)
})

test('a slot that begins between two pictures is shown from its own first one', () => {
  const session = new EditorSession()
  // At 30 pictures a second the second slot begins 0.2 pictures after the 103rd.
  const project = testProject([3.44, 2])
  session.takeSnapshot(playbackSnapshotOf(project))
  session.goToSlot('s1')
  expect(session.playback.state.playhead).toBeCloseTo(104 / 30)
})

test('a material is shown in place of the timeline until the timeline is touched', () => {
  const playback = new Playback(new TimelineOrders())
  const material = { id: 'm', name: 'm', file: '/m.mp4', initialTime: 3 }
  playback.showMaterial(material)
  const first = playback.state.seekRequest
  expect([playback.state.mode, first?.seconds, first?.mode]).toEqual(['library', 3, 'library'])
  playback.showMaterial({ ...material })
  expect(playback.state.seekRequest).toBe(first)
  playback.showMaterial({ ...material, initialTime: 5 })
  expect(playback.state.seekRequest?.seconds).toBe(5)
  playback.touch()
  expect(playback.state).toMatchObject({ mode: 'timeline', seekRequest: { pause: true, mode: 'timeline' } })
})

test('the right card shows what is selected', () => {
  const selection = new Selection()
  const { onSelectTextClip, onSelectVideoClip, onSelectVideoClipBatch, onSelectBgmClip } = selection.callbacks
  const shown = () => {
    const { inspector, clip, clips } = selection.state
    return [inspector, clip?.id, clips.length]
  }
  const [a, b] = [testClip('a', 'video', 0, 1), testClip('b', 'video', 1, 1)]
  const [track] = testProject([1]).tracks

  onSelectVideoClip(a, track)
  expect(shown()).toEqual(['video', 'a', 0])
  // The kind that is left may be told after the one that is chosen.
  onSelectTextClip(testClip('t', 'text', 0, 1), track)
  onSelectVideoClip()
  expect(shown()).toEqual(['text', 't', 0])

  selection.readScript()
  expect([...shown(), selection.state.textTab, selection.state.readMode]).toEqual([
    'text',
    undefined,
    0,
    'read',
    'batch',
  ])

  onSelectVideoClipBatch([a, b])
  selection.takeCount(2)
  expect(shown()).toEqual(['video', 'a', 2])
  onSelectVideoClipBatch([])
  expect(shown()).toEqual([undefined, undefined, 0])

  onSelectBgmClip(testClip('m', 'audio', 0, 1), track)
  selection.takeCount(3)
  expect(shown()[0]).toBeUndefined()
})
