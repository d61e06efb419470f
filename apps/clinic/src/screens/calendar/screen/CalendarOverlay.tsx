import { createContext, useContext } from 'react';
import { OffDayAffordanceOverlay, type OffDayMarker } from '../background/OffDayAffordanceOverlay';
import { OffHoursAffordanceOverlay, type OffHoursMarker } from '../background/OffHoursAffordanceOverlay';
import { hideOffDays$, hideOffHours$ } from '../workHours/calendarHours';

type Markers = { offDayMarkers: readonly OffDayMarker[]; offHoursMarkers: readonly OffHoursMarker[] };

/** The places at which the shown page has hidden time, or could hide some. */
export const TimeMarkersContext = createContext<Markers>({ offDayMarkers: [], offHoursMarkers: [] });

const foldDays = (direction: OffDayMarker['direction']) => hideOffDays$.set(direction === 'fold');
const showAllHours = () => hideOffHours$.set(false);

/** Buttons in front of the grid that show and hide the days and hours in which nobody works. */
export function CalendarOverlay() {
  const { offDayMarkers, offHoursMarkers } = useContext(TimeMarkersContext);
  return (
    <>
      <OffDayAffordanceOverlay markers={offDayMarkers} onActivate={foldDays} />
      <OffHoursAffordanceOverlay markers={offHoursMarkers} onActivate={showAllHours} />
    </>
  );
}
