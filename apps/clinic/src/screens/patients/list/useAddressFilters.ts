/*
 * Keeps the list's filters in state and in step with the address, both ways. While rendering, the
 * hook compares the address and the side in front with what it last saw, and either takes the
 * filters asked for or keeps its own. An effect then writes the outcome to the address and, if
 * wanted, to the user's settings. `change` touches the state alone and leaves the rest to that
 * effect.
 */
import { useGlobalSearchParams, useRouter } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { usePreferredSide, usePreviousSide } from '../../../components/panels/TwoPanelProvider';
import { pickOwnParams } from '../../../library/lists/urlState/pickOwnParams';
import { readUrlValues, writeUrlValues } from '../../../library/lists/urlState/urlValues';
import { useOrganization } from '../../../library/user/organizationContext';
import { defaultParams, isClearState, type PatientFilterParams, patientFiltersParsers } from './patientFilters';
import { forClinic, readListFilters, rememberListFilters } from './patientListFilters';

const KEYS = new Set(Object.keys(patientFiltersParsers));

/**
 * Filters as text, in the same form as `address`, so that the two can be compared as strings.
 */
const textOf = (params: PatientFilterParams) => JSON.stringify(writeUrlValues(patientFiltersParsers, params));

type Options = { isEnabled: boolean; isRemembering: boolean };

/**
 * The filters of the list's own page, as they stand in its address. The list also stands beside other pages, above
 * all a patient's, whose addresses say nothing of it: there it keeps its filters, and when its page comes back it
 * brings them along, unless a link asks for others.
 */
export const useAddressFilters = ({ isEnabled, isRemembering }: Options) => {
  const { organizationId } = useOrganization();
  const { setParams } = useRouter();
  const isInFront = usePreferredSide() === 'side';
  const address = JSON.stringify(pickOwnParams(useGlobalSearchParams(), KEYS));
  const wasElsewhere = usePreviousSide() === 'main';
  // The empty address equals no JSON text, not even '{}', so the first enabled render in front
  // reads the real one. Coming from the main side counts as a return, which lets remembered
  // filters survive an address without any.
  const [known, setKnown] = useState(() => ({
    params: isRemembering ? readListFilters(organizationId) : defaultParams(),
    address: '',
    isInFront: isInFront && !wasElsewhere,
  }));

  let current = known;
  if (isEnabled && (isInFront !== known.isInFront || (isInFront && address !== known.address))) {
    const asked = forClinic(organizationId, readUrlValues(patientFiltersParsers, JSON.parse(address)));
    const isReturning = !known.isInFront && (address === known.address || isClearState(asked));
    // After `change`, the effect writes the new address, which then arrives here as a difference.
    // Its text equals that of the known filters, so their object is kept and nothing starts over.
    const isKept = !isInFront || isReturning || textOf(asked) === textOf(known.params);
    // While another page is in front, its address is not recorded. The last one of the list's own
    // page stays, to be compared on return.
    current = {
      params: isKept ? known.params : asked,
      address: isInFront ? address : known.address,
      isInFront,
    };
    // Setting state during render makes React render again at once. It ends there, because `known`
    // then matches the side and the address.
    setKnown(current);
  }

  const { params } = current;
  const wanted = textOf(params);
  useEffect(() => {
    if (!isEnabled || !isInFront) return;
    if (isRemembering) rememberListFilters(organizationId, params);
    if (wanted === address) return;
    // `setParams` merges into the address, so a filter that was dropped has to be set to undefined
    // or it would stay there.
    const cleared = Object.fromEntries([...KEYS].map((key) => [key, undefined]));
    setParams({ ...cleared, ...JSON.parse(wanted) });
  }, [isEnabled, isInFront, isRemembering, organizationId, params, wanted, address, setParams]);

  const change = useCallback(
    (next: (params: PatientFilterParams) => PatientFilterParams) =>
      setKnown((before) => ({ ...before, params: next(before.params) })),
    [],
  );
  return [params, change] as const;
};
