/*
 * Searches the database for the coming visits in one blocked time and offers them as a list, with
 * their number on the button. Without any, nothing is drawn.
 */
import { useValue } from '@legendapp/state/react';
import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import { useEffect, useState } from 'react';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { useSystem } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { type ClosedVisit, closedVisits$, findVisitsIn, sayVisitCount, showClosedVisits } from './closedVisits';

/**
 * One constant array, typed so that the state holds visits.
 */
const NONE: readonly ClosedVisit[] = [];

/** Opens the list of visits that still lie in a closed time. */
export function VisitsButton({ blockedTimeId }: { blockedTimeId: string }) {
  const { db } = useSystem();
  const { numberFormatter } = useLocale();
  const [visits, setVisits] = useState(NONE);
  const isListed = useValue(closedVisits$.isOpen);
  useEffect(() => {
    // While the list is open, visits may be moved from it. Closing it changes `isListed`, which
    // runs the search again and corrects the number.
    if (isListed) return;
    let isWanted = true;
    void findVisitsIn(db, blockedTimeId).then((found) => isWanted && setVisits(found));
    // A slower search for a former id must not replace the result of a later one.
    return () => {
      isWanted = false;
    };
  }, [db, blockedTimeId, isListed]);
  if (visits.length === 0) return null;
  return (
    <Button
      variant="outline"
      action="secondary"
      className="mt-4"
      onPress={() => showClosedVisits(visits)}
      testID="blocked-time-visits"
    >
      <ButtonIcon as={CalendarClock} />
      <ButtonText>{`${sayVisitCount(visits.length, numberFormatter.format)} في هذا الوقت`}</ButtonText>
    </Button>
  );
}
