import { useMemo } from 'react';
import { parseJsonArray } from '#/library/data/dbHelpers';
import type { ToothId } from '../teeth/toothIds';

type Entry = ToothId | { tooth_id?: ToothId | null } | null;

/** A treatment's teeth as queries return them: tooth ids, or rows with a `tooth_id`, as an array or as JSON text. */
export type ToothIdsArray = string | readonly Entry[] | null | undefined;

export const readTreatmentToothIds = (toothIds: ToothIdsArray): ToothId[] =>
  parseJsonArray<Entry>(toothIds).flatMap((entry) => (typeof entry === 'string' ? entry : entry?.tooth_id) || []);

export const useTreatmentToothIds = (toothIdsArray: ToothIdsArray): ToothId[] =>
  useMemo(() => readTreatmentToothIds(toothIdsArray), [toothIdsArray]);
