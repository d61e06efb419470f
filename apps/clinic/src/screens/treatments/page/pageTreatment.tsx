/*
 * Reads the treatment of a page, shapes it for display and shares it with the components below
 * through context. The raw row passes through one decoding step, which parses its JSON columns and
 * blanks the money fields for members who may not see them. Components that take the treatment
 * from the context therefore cannot show a hidden price by mistake.
 */
import type { Enum } from '@quorvelane/domain/enums';
import { createContext, useContext, useMemo } from 'react';
import { parseJsonArray } from '#/library/data/dbHelpers';
import type { RowOf } from '#/library/data/LiveQuery';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { createBuildTreatmentForLayoutQuery } from '#/records/treatments/list/createBuildTreatmentForLayoutQuery';
import type { TreatmentRowLabel } from '#/records/treatments/list/patientTreatmentRow';
import { useIsOwnDoctor, useTreatmentFinancialsVisible } from '#/records/treatments/treatmentAbilities';

type Row = RowOf<typeof createBuildTreatmentForLayoutQuery>;

/**
 * Same keys as the money columns of the row. The last one is JSON text in the row, so its empty
 * value is the text of an empty array and still parses.
 */
const HIDDEN_PRICE = {
  amount: null,
  currency: null,
  assigned_organization_member_profit_share: null,
  assigned_organization_member_expense_share: null,
  other_currency_amounts: '[]',
};

/**
 * The order of the spreads matters: the blanks come after the row and so replace its real values.
 * When the price may be seen, the spread of `false` adds nothing. The raw JSON columns are taken
 * out first and return as parsed arrays under new names.
 */
const decode = ({ labels, label_ids_array, tooth_ids_array, ...row }: Row, isOwn: boolean, isPriceSeen: boolean) => ({
  ...row,
  ...(!isPriceSeen && HIDDEN_PRICE),
  labels: parseJsonArray<TreatmentRowLabel>(labels),
  label_ids: parseJsonArray<string>(label_ids_array),
  tooth_ids: parseJsonArray<Enum<'ToothId'>>(tooth_ids_array),
  /** Whether the viewer is its doctor. */
  isOwn,
});

/**
 * Derived from the decoding, so a column added to the query reaches the pages without being
 * declared again.
 */
export type PageTreatment = ReturnType<typeof decode>;

/**
 * A treatment of the clinic; undefined where it has none with this id. A price that the member may not know is removed.
 */
export const useReadTreatment = (treatmentId: string, organizationId: string): PageTreatment | undefined => {
  const build = useMemo(
    () => createBuildTreatmentForLayoutQuery(treatmentId, organizationId),
    [treatmentId, organizationId],
  );
  const {
    data: [row],
  } = useLiveSuspenseQuery(build, 'treatment:page');
  // Undefined while there is no row; the hooks below still run then, since their order must not
  // change between renders.
  const doctorId = row?.assigned_organization_member_id;
  const isOwn = useIsOwnDoctor()(doctorId);
  const isPriceSeen = useTreatmentFinancialsVisible(doctorId);
  // Keeps the same object until the row or a permission changes, so that users of the context are
  // not rendered again for nothing.
  return useMemo(() => row && decode(row, isOwn, isPriceSeen), [row, isOwn, isPriceSeen]);
};

const TreatmentContext = createContext<PageTreatment | null>(null);
export const PageTreatmentProvider = TreatmentContext.Provider;

/** The treatment whose page this is. */
export const usePageTreatment = (): PageTreatment => {
  const treatment = useContext(TreatmentContext);
  // Fails at once where the provider is absent, which spares callers a null check.
  if (!treatment) throw new Error('There is no treatment outside of its page');
  return treatment;
};
