/*
 * Returns the page's parameters as an object that stays the same until their content changes.
 */
import { useMemo } from 'react';
import type { UrlTexts } from '#/library/lists/urlState/pickOwnParams';
import { useOwnParams } from '#/library/lists/urlState/useOwnParams';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { patientPageParsers } from './patientPageParsers';

const KEYS = Object.keys(patientPageParsers);

/** The page's own parameters, as texts, for links that keep them. */
export const usePatientPageQuery = (): UrlTexts => {
  const { organizationId } = useNullableOrganization();
  // Compared as text, so that equal parameters in a new object don't cause a new result.
  const text = JSON.stringify(useOwnParams(KEYS, organizationId).own);
  return useMemo(() => JSON.parse(text), [text]);
};
