import { expect, test } from 'vitest'
import { mount, settled } from '../../testing/mount'
import { useItemSelection } from './use-item-selection'

let selection: ReturnType<typeof useItemSelection>
function Probe(shown: { listed: number[]; beside: number[] }) {
  selection = useItemSelection({ ...shown, grid: { current: null }, cellsBefore: 0 })
  return null
}

test('no action means what a search, a closed row or a colleague has taken off the screen', async () => {
  const page = mount(<Probe listed={[1, 2, 3]} beside={[9]} />)
  await settled()
  selection.onBand([1, 2, 9], false)
  await expect.poll(() => selection.chosenWith(2)).toEqual([1, 2, 9])
  page.draw(<Probe listed={[2, 3]} beside={[]} />)
  expect([...selection.selected]).toEqual([2])
  expect([selection.chosenWith(2), selection.chosenWith(3)]).toEqual([[2], [3]])
  // What comes back into sight is marked as it was.
  page.draw(<Probe listed={[1, 2, 3]} beside={[9]} />)
  expect(selection.chosenWith(2)).toEqual([1, 2, 9])
  page.unmount()
})
