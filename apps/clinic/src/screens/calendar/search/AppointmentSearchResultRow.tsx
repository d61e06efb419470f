/*
 * Draws a search result with the component for its kind, or on phones with one short form for all
 * kinds. It is memoized, so a row is drawn again only when its props or the viewport change.
 */
import { memo } from 'react';
import { useIsMobile } from '#/components/viewport';
import { AppointmentResult } from './AppointmentResult';
import { BlockedTimeResult } from './BlockedTimeResult';
import { EventResult } from './EventResult';
import { PhoneResult } from './PhoneResult';
import type { ResultProps } from './ResultShell';
import { TaskResult } from './TaskResult';

/**
 * The keys are the values of item_type, by which the component is looked up.
 */
const kinds = { appointment: AppointmentResult, task: TaskResult, blocked: BlockedTimeResult, event: EventResult };

/** A result of the search. */
export const AppointmentSearchResultRow = memo((props: ResultProps) => {
  const Result = useIsMobile() ? PhoneResult : kinds[props.row.item_type];
  return <Result {...props} />;
});
