import { useCallback } from 'react';
import { parseAsString } from '#/library/lists/urlState/parsers';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { useNullableOrganization } from '#/library/user/organizationContext';

const parsers = { filledFormId: parseAsString };

/** The form that is open stands in the page's address: it can be linked to, and survives a reload. */
export const useShownFormId = () => {
  const { organizationId } = useNullableOrganization();
  const [{ filledFormId }, setValues] = useUrlState(parsers, organizationId);
  const show = useCallback((id: string | null) => setValues({ filledFormId: id }), [setValues]);
  return [filledFormId, show] as const;
};
