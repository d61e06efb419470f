import { useMemo, useRef } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { buildInitialValues } from '../fields/buildInitialValues';
import { parseQuestionnaire } from '../questionnaire/parseQuestionnaire';
import type { Questionnaire } from '../questionnaire/questionnaire';
import { parseResponse, type ResponseValues } from '../questionnaire/questionnaireResponse';
import { createBuildFilledFormQuery } from './createBuildFilledFormQuery';

export type FilledForm = {
  /** "missing": deleted, or not on this device yet; "unreadable": its questions are damaged. */
  state: 'open' | 'final' | 'missing' | 'unreadable';
  /** The questions; for a form that was deleted while it was shown, those that it had. */
  questionnaire?: Questionnaire;
  values: ResponseValues;
};

type Options = {
  patientId: string;
  filledFormId: string;
  /** Whether the form follows what is stored. If not, it stays as it was shown last. */
  isFollowed: boolean;
};

/** A form as it is stored now. Undefined while it is read for the first time. */
export const useFilledForm = ({ patientId, filledFormId, isFollowed }: Options): FilledForm | undefined => {
  const build = useMemo(() => createBuildFilledFormQuery({ patientId, filledFormId }), [patientId, filledFormId]);
  const { data, error } = useLiveQuery(isFollowed ? build : skipToken, 'intake-forms:filled-form');
  if (!data && error) throw error;
  const row = data?.[0];
  const questionnaire = useMemo(() => parseQuestionnaire(row?.questionnaire_json), [row?.questionnaire_json]);
  const values = useMemo(
    () =>
      buildInitialValues(parseResponse(row?.response_json), {
        firstName: row?.first_name,
        lastName: row?.last_name,
        dateOfBirth: row?.date_of_birth,
        gender: row?.gender,
      }),
    [row?.response_json, row?.first_name, row?.last_name, row?.date_of_birth, row?.gender],
  );

  const shown = useRef<FilledForm>(undefined);
  if (!isFollowed) return shown.current;
  if (!data) shown.current = undefined;
  else if (!row?.version_id) shown.current = { values, ...shown.current, state: 'missing' };
  else if (!questionnaire) shown.current = { values, state: 'unreadable' };
  else shown.current = { values, questionnaire, state: row.finalized_at ? 'final' : 'open' };
  return shown.current;
};
