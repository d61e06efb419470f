import { useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { createBuildTreatmentCurrencyQuery } from './createBuildTreatmentCurrencyQuery';

/**
 * The currency that a form starts with: that of the treatment, or else the clinic's default. Undefined until it is
 * known.
 */
export const usePresetCurrency = (treatmentId: string | null | undefined): string | undefined => {
  const defaultCurrency = useDefaultCurrency();
  const build = useMemo(
    () => (treatmentId ? createBuildTreatmentCurrencyQuery(treatmentId, defaultCurrency) : skipToken),
    [treatmentId, defaultCurrency],
  );
  const { data } = useLiveQuery(build, 'payment-form:treatment-currency');
  return !treatmentId || data ? data?.[0]?.currency || defaultCurrency : undefined;
};
