import './gallery.css'
import { addForcedStates } from './forced-states'
import { MixRules } from './gallery-drawers'
import { Menus, Messages, States } from './gallery-feedback'
import { Buttons, Choices, Fields, Numbers } from './gallery-inputs'
import { Colors, SettingsRows, SmallParts } from './gallery-settings'
import { Cards, Overlays } from './gallery-surfaces'
import { mount } from './mount'

const Controls = () => (
  <>
    <Buttons />
    <Fields />
    <Choices />
    <Numbers />
    <SettingsRows />
    <Colors />
    <SmallParts />
    <Menus />
    <Messages />
    <States />
  </>
)

/** Every control in every state, in both looks. */
export const Gallery = () => (
  <main className="gallery">
    <div className="gallery__set">
      <h2>浅色：工作台、弹窗、批量混剪、预览</h2>
      <Controls />
    </div>
    <div className="gallery__set ui-dark">
      <h2>深色：时间线编辑器</h2>
      <Controls />
    </div>
    <Overlays />
    <Cards />
    <MixRules />
  </main>
)

mount(<Gallery />)
addForcedStates()
