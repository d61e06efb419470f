/*
 * Shows a treatment's teeth as a number list, small and bold unless the caller says otherwise, and
 * renders nothing when the list is empty. The remaining look props pass unchanged to
 * ToothNumberList.
 */
import type { ComponentProps } from 'react';
import { ToothNumberList } from '../teeth/ToothNumberList';
import { type ToothIdsArray, useTreatmentToothIds } from './useTreatmentToothIds';

type Look = Pick<
  ComponentProps<typeof ToothNumberList>,
  'size' | 'bold' | 'hasTooltip' | 'className' | 'textClassName' | 'searchTerm'
>;

/** The teeth of a treatment, if it has any. */
export function TreatmentTeethLabel({
  toothIdsArray,
  size = 'sm',
  bold = true,
  ...look
}: Look & { toothIdsArray: ToothIdsArray }) {
  const teeth = useTreatmentToothIds(toothIdsArray);
  return teeth.length > 0 ? <ToothNumberList value={teeth} size={size} bold={bold} {...look} /> : null;
}
