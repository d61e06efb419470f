import type { ComponentType } from 'react';
import { PillsAfterPaint } from '#/components/pills/PillsAfterPaint';
import type { FilterFieldOptions } from '#/library/lists/usage/filterFields';
import { useListFilterTracking } from '#/library/lists/usage/useListFilterTracking';
import { type ChosenPills, usePillLook } from './AccountPills';

export type TabPillsProps<State> = ChosenPills & { patch: (patch: Partial<State>) => void };

type Props<State> = {
  /** Draws the whole row, once the list has been painted. */
  Pills: ComponentType<TabPillsProps<State>>;
  /** The list's name in usage events, which tell which filters are used. */
  list: string;
  fields: FilterFieldOptions;
  page: { state: State; setState: (patch: Partial<State>) => void };
  selection: readonly string[];
  /** Turns a changed selection of pills into a change of the address. */
  patchFrom: (selection: readonly string[]) => Partial<State>;
  /** Whether the list has been read: the queries of the pills wait for it. */
  isListRead?: boolean;
};

/** The filters of an account's tab, which are kept in the page's address. */
export function AccountTabPills<State extends Readonly<Record<string, unknown>>>({
  Pills,
  list,
  fields,
  page: { state, setState },
  selection,
  patchFrom,
  isListRead,
}: Props<State>) {
  const look = usePillLook();
  const track = useListFilterTracking(list, fields);
  const patch = (change: Partial<State>) => {
    track(state, { ...state, ...change });
    setState(change);
  };
  const chosen: ChosenPills = {
    selectedValues: selection,
    onSelectionChange: (next) => patch(patchFrom(next.map(String))),
  };
  return (
    <PillsAfterPaint {...look} {...chosen} isListRead={isListRead}>
      <Pills {...chosen} patch={patch} />
    </PillsAfterPaint>
  );
}
