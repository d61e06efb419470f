import { useGlobalSearchParams, useRouter } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { usePreferredSide, useWasOpenBefore } from '#/components/panels/TwoPanelProvider';
import { pickOwnParams } from '#/library/lists/urlState/pickOwnParams';
import { readUrlValues, writeUrlValues } from '#/library/lists/urlState/urlValues';
import { useOrganization } from '#/library/user/organizationContext';
import {
  defaultParams,
  isClearState,
  type PatientFilterParams,
  patientFiltersParsers,
} from '#/records/patients/list/patientFilters';
import { forClinic, readListFilters, rememberListFilters } from './patientListFilters';

const KEYS = new Set(Object.keys(patientFiltersParsers));

const textOf = (params: PatientFilterParams) => JSON.stringify(writeUrlValues(patientFiltersParsers, params));

type Options = { isEnabled: boolean; isRemembering: boolean };

/**
 * The filters of the patients' list, which its page has in the address. The list also stands beside an open patient,
 * whose address doesn't hold them: there it keeps its filters. When its page comes back, they are written into the
 * address again, unless a link asks for others.
 */
export const useAddressFilters = ({ isEnabled, isRemembering }: Options) => {
  const { organizationId } = useOrganization();
  const { setParams } = useRouter();
  const isInFront = usePreferredSide() === 'side';
  const address = JSON.stringify(pickOwnParams(useGlobalSearchParams(), KEYS));
  const wasOpen = useWasOpenBefore();
  const [known, setKnown] = useState(() => ({
    params: isRemembering ? readListFilters(organizationId) : defaultParams(),
    /** As it was when the list's page was last in front. */
    address: undefined as string | undefined,
    isAway: true,
  }));

  let current = known;
  if (isEnabled && !isInFront && !known.isAway) current = { ...known, isAway: true };
  if (isEnabled && isInFront && (known.isAway || address !== known.address)) {
    const asked = forClinic(organizationId, readUrlValues(patientFiltersParsers, JSON.parse(address)));
    const isKept =
      address === known.address ||
      textOf(asked) === textOf(known.params) ||
      (known.isAway && wasOpen && isClearState(asked));
    current = { params: isKept ? known.params : asked, address, isAway: false };
  }
  if (current !== known) setKnown(current);

  const { params } = current;
  const wanted = textOf(params);
  useEffect(() => {
    if (!isEnabled || !isInFront) return;
    if (isRemembering) rememberListFilters(organizationId, params);
    if (wanted === address) return;
    const cleared = Object.fromEntries([...KEYS].map((key) => [key, undefined]));
    // Deferred: within the step back that shows the list, this would send the browser back once more.
    const timer = setTimeout(() => setParams({ ...cleared, ...JSON.parse(wanted) }));
    return () => clearTimeout(timer);
  }, [isEnabled, isInFront, isRemembering, organizationId, params, wanted, address, setParams]);

  const change = useCallback(
    (next: (params: PatientFilterParams) => PatientFilterParams) =>
      setKnown((before) => ({ ...before, params: next(before.params) })),
    [],
  );
  return [params, change] as const;
};
