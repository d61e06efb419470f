/*
 * Draws one visit state as a small icon and a word. Icon and colour come from one table and the
 * word from another, both keyed by the state, while `isOver` settles the ground behind them and
 * the colour of the word.
 */
import { Icon } from '#/components/Icon';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { mergeClasses } from '#/utils/mergeClasses';
import { isOver, VISIT_STATE_LABELS, type VisitState } from './visitState';
import { VISIT_STATE_LOOKS } from './visitStateLooks';

/** The state of an appointment in words. A finished one needs no attention, so its badge has no background. */
export function AppointmentStatusBadge({ state, className }: { state: VisitState; className?: string }) {
  const { icon, color } = VISIT_STATE_LOOKS[state];
  // Once the state is over, the word gives up the state's colour but the icon keeps it.
  return (
    <PlainView
      className={mergeClasses(
        'shrink-0 flex-row items-center gap-1 px-1.5 py-0.5',
        !isOver(state) && 'rounded-full bg-background-0/90 shadow-sm',
        className,
      )}
    >
      <Icon as={icon} className={`size-3 ${color}`} />
      <PlainText className={`font-medium text-2xs ${isOver(state) ? 'text-typography-600' : color}`}>
        {VISIT_STATE_LABELS[state]}
      </PlainText>
    </PlainView>
  );
}
