/*
 * Runs a live query for a patient's overpaid treatments and reduces its rows to a summary with
 * labels. The summary follows the data as the query delivers new rows.
 */
import { useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import { useTreatmentLabel } from '#/records/treatments/useTreatmentLabel';
import { createBuildOverpaidTreatmentsQuery } from './createBuildOverpaidTreatmentsQuery';
import { type OverpaymentSummary, summarizeOverpayments } from './summarizeOverpayments';

type Options = { patientId: string | null | undefined; treatmentId?: string | null };

/** A patient's overpaid treatments; none until they are known. */
export const useTreatmentOverpayments = ({ patientId, treatmentId }: Options): OverpaymentSummary => {
  const viewer = useTreatmentViewer();
  // Without a patient the query is skipped. The memo keeps the builder stable until the patient,
  // treatment or viewer changes.
  const build = useMemo(
    () =>
      patientId ? createBuildOverpaidTreatmentsQuery({ patientProfileId: patientId, treatmentId, viewer }) : skipToken,
    [patientId, treatmentId, viewer],
  );
  const rows = useLiveQuery(build, 'patient:overpayments').data;
  const labelOf = useTreatmentLabel();
  // While rows are undefined the summary is empty and isOverpaid is false, so a screen can't tell
  // loading from nothing overpaid.
  return useMemo(
    () => summarizeOverpayments(rows ?? [], (row) => labelOf(row.treatment_type_name, row.tooth_ids_array)),
    [rows, labelOf],
  );
};
