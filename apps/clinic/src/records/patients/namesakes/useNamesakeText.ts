import { isolate } from '@quorvelane/domain/arabic';
import { useCallback } from 'react';
import { useLocale } from '#/library/locale/LocaleProvider';
import { withLocalDigits } from '#/library/locale/withLocalDigits';

/** Writes a row's `patient_number` in a text; undefined if nobody else has the patient's name. */
export const useNamesakeText = () => {
  const { numberFormatter } = useLocale();
  return useCallback(
    (number: string | null | undefined) => (number ? isolate(withLocalDigits(number, numberFormatter)) : undefined),
    [numberFormatter],
  );
};
