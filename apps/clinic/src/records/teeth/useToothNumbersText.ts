import { useMemo } from 'react';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { ToothId, ToothNumberingSystem } from './toothIds';
import { formatToothIds } from './toothNumbers';
import { useResolvedToothNumberingSystem } from './useToothNumberingSystem';

/** A list of teeth as text, in the given numbering system. */
export const useToothNumbersTextFor = (value: readonly ToothId[], numberingSystem: ToothNumberingSystem) => {
  const { numberFormatter, listFormatterOf } = useLocale();
  return useMemo(
    () => formatToothIds({ value, numberingSystem, numberFormatter, listFormatter: listFormatterOf('conjunction') }),
    [value, numberingSystem, numberFormatter, listFormatterOf],
  );
};

/** A list of teeth as text, in the clinic's numbering system unless another is given. */
export const useToothNumbersText = (value: readonly ToothId[], numberingSystem?: ToothNumberingSystem) =>
  useToothNumbersTextFor(value, useResolvedToothNumberingSystem(numberingSystem));
