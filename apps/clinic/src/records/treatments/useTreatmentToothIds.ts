import { useMemo } from 'react';
import { parseJsonArray } from '#/library/data/dbHelpers';
import type { ToothId } from '../teeth/toothIds';

type Entry = ToothId | { tooth_id?: ToothId | null } | null;

/** What queries give as a treatment's teeth: a list as JSON text or read already, of teeth or of rows that name them. */
export type ToothIdsArray = string | readonly Entry[] | null | undefined;

export const readTreatmentToothIds = (toothIds: ToothIdsArray): ToothId[] =>
  parseJsonArray<Entry>(toothIds).flatMap((entry) => (typeof entry === 'string' ? entry : entry?.tooth_id) || []);

export const useTreatmentToothIds = (toothIdsArray: ToothIdsArray): ToothId[] =>
  useMemo(() => readTreatmentToothIds(toothIdsArray), [toothIdsArray]);
