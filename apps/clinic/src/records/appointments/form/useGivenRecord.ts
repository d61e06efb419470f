import { useRef } from 'react';

type Given<Row> = Row | null | undefined;

/**
 * The record that a layer was opened with, as it is now. One that is deleted meanwhile, or that the page lets go as the
 * layer leaves, stays in sight: it must not become a new one.
 */
export const useGivenRecord = <Row extends { id?: string }>(given: Given<Row>, isOpen: boolean): Row | undefined => {
  const kept = useRef({ record: given, isOpen });
  const { record, isOpen: wasOpen } = kept.current;
  const isLetGo = Boolean(record?.id) && !given?.id && (wasOpen || !isOpen);
  kept.current = { record: isLetGo ? record : given, isOpen };
  return kept.current.record ?? undefined;
};
