/*
 * Turns what is known about a clinic into one flat array, so that headers, notes, operators and
 * members can be rows of a single list. `clinicItems` sets the order of the sections, and `rowsOf`
 * fills those that come from a query, with a single note where there are no rows. Nothing is
 * fetched here: the state of the queries comes in as `Answer` objects.
 */
import type { ClinicMember, ClinicOperator } from '@quorvelane/superadmin-db/answers';

type Variant = { variant: 'odd' | 'even' };

/** A row of a clinic's page. */
export type ClinicItem = { key: string } & (
  | { kind: 'header'; title: string; count?: number }
  | { kind: 'note'; text: string }
  | { kind: 'clinic' }
  | ({ kind: 'operator'; operator: ClinicOperator } & Variant)
  | ({ kind: 'assign' } & Variant)
  | ({ kind: 'member'; member: ClinicMember } & Variant)
);

/** The state of a query: without data, it has failed or is still loading. */
type Answer<Data> = { data: Data | undefined; isError: boolean };

type Sections = {
  operators: Answer<readonly ClinicOperator[]>;
  canAssign: boolean;
  /** Null if the operator may not see them. */
  members: Answer<readonly ClinicMember[]> | null;
};

/**
 * Counts from 0 within a section, so each section begins with "even".
 */
const band = (index: number) => (index % 2 ? 'odd' : 'even');

/** A section's rows, or a note why there are none. */
const rowsOf = <Row>(
  name: string,
  { data, isError }: Answer<readonly Row[]>,
  texts: { none: string; failed: string },
  toItem: (row: Row, index: number) => ClinicItem,
): ClinicItem[] => {
  // Data goes before `isError`, so rows that were read stay when a later read fails.
  if (data && data.length > 0) return data.map(toItem);
  // An empty array is truthy and gives `none`; only undefined leads to the failed or loading text.
  const text = data ? texts.none : isError ? texts.failed : 'جارٍ التحميل…';
  return [{ key: `${name}-note`, kind: 'note', text }];
};

export const clinicItems = ({ operators, canAssign, members }: Sections): ClinicItem[] => {
  const items: ClinicItem[] = [
    { key: 'clinic-header', kind: 'header', title: 'العيادة' },
    { key: 'clinic', kind: 'clinic' },
    { key: 'operators-header', kind: 'header', title: 'المشرفون المكلَّفون', count: operators.data?.length },
    ...rowsOf(
      'operators',
      operators,
      { none: 'لا مشرف مكلَّف بهذه العيادة', failed: 'تعذّر تحميل المشرفين' },
      (operator, index) => ({ key: `operator-${operator.userId}`, kind: 'operator', operator, variant: band(index) }),
    ),
  ];
  // Waits for the operators, because this row continues their stripes: after two of them, with
  // indexes 0 and 1, it gets `band(2)`, "even".
  if (canAssign && operators.data) {
    items.push({ key: 'assign', kind: 'assign', variant: band(operators.data.length) });
  }
  // Null drops the section with its header, whereas a failed query keeps the header and a note.
  if (!members) return items;
  return [
    ...items,
    { key: 'members-header', kind: 'header', title: 'أعضاء الفريق', count: members.data?.length },
    ...rowsOf(
      'members',
      members,
      { none: 'لا يوجد أعضاء في هذه العيادة', failed: 'تعذّر تحميل أعضاء الفريق' },
      (member, index) => ({ key: `member-${member.membershipId}`, kind: 'member', member, variant: band(index) }),
    ),
  ];
};
