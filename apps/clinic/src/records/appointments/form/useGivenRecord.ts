import { useRef } from 'react';

type Given<Row> = Row | null | undefined;

/**
 * The record that a layer was opened with, in its current state. If it is deleted meanwhile, or the page drops it while
 * the layer is closing, the last state stays: the form must not turn into one for a new record.
 */
export const useGivenRecord = <Row extends { id?: string }>(given: Given<Row>, isOpen: boolean): Row | undefined => {
  const kept = useRef({ record: given, isOpen });
  const { record, isOpen: wasOpen } = kept.current;
  const isLetGo = Boolean(record?.id) && !given?.id && (wasOpen || !isOpen);
  kept.current = { record: isLetGo ? record : given, isOpen };
  return kept.current.record ?? undefined;
};
