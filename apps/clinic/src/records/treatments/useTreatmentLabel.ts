/*
 * Builds a label such as the service, a dash and its teeth, using the locale's number and list
 * formats and the chosen tooth numbering. The returned function stays the same until one of these
 * changes.
 */
import { useCallback } from 'react';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatToothIds } from '../teeth/toothNumbers';
import { useResolvedToothNumberingSystem } from '../teeth/useToothNumberingSystem';
import { readTreatmentToothIds, type ToothIdsArray } from './useTreatmentToothIds';

/** Formats a treatment's name for use in a sentence: its service and its teeth. */
export const useTreatmentLabel = () => {
  const { numberFormatter, listFormatterOf } = useLocale();
  const numberingSystem = useResolvedToothNumberingSystem();
  return useCallback(
    (service: string | null | undefined, toothIds: ToothIdsArray) => {
      const listFormatter = listFormatterOf('conjunction');
      const value = readTreatmentToothIds(toothIds);
      // False when there are no teeth, so that the filter below drops this part and no dash is
      // left hanging.
      const teeth = value.length > 0 && formatToothIds({ value, numberingSystem, numberFormatter, listFormatter });
      return [service || 'معالجة', teeth].filter(Boolean).join(' - ');
    },
    [numberFormatter, listFormatterOf, numberingSystem],
  );
};
