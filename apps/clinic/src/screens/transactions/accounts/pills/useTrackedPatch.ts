import type { FilterFieldOptions } from '../../../../library/lists/usage/filterFields';
import { useListFilterTracking } from '../../../../library/lists/usage/useListFilterTracking';

type Page<State> = { state: State; setState: (patch: Partial<State>) => void };

/** Changes what an account is narrowed to, and tells which filters are used. */
export const useTrackedPatch = <State extends Readonly<Record<string, unknown>>>(
  { state, setState }: Page<State>,
  list: string,
  fields: FilterFieldOptions,
) => {
  const track = useListFilterTracking(list, fields);
  return (patch: Partial<State>) => {
    track(state, { ...state, ...patch });
    setState(patch);
  };
};
