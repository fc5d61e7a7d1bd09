import type { BandRect } from './band-geometry'
import './rubber-band.css'

/** Drawn inside the grid that selects by band. */
export const RubberBand = ({ rect }: { rect: BandRect | null }) =>
  rect && <div className="mix-assets-rubber-band" style={{ ...rect }} />
