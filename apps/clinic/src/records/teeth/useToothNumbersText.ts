import { useMemo } from 'react';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { ToothId, ToothNumberingSystem } from './toothIds';
import { formatToothIds } from './toothNumbers';
import { useResolvedToothNumberingSystem } from './useToothNumberingSystem';

/** Some teeth as one text, numbered in the given way. */
export const useToothNumbersTextFor = (value: readonly ToothId[], numberingSystem: ToothNumberingSystem) => {
  const { numberFormatter, listFormatterOf } = useLocale();
  return useMemo(
    () => formatToothIds({ value, numberingSystem, numberFormatter, listFormatter: listFormatterOf('conjunction') }),
    [value, numberingSystem, numberFormatter, listFormatterOf],
  );
};

/** Some teeth as one text, numbered as the clinic does it unless another way is given. */
export const useToothNumbersText = (value: readonly ToothId[], numberingSystem?: ToothNumberingSystem) =>
  useToothNumbersTextFor(value, useResolvedToothNumberingSystem(numberingSystem));
