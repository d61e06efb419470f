import { normalizeGender } from '#/records/team/honorifics';
import { plainDateFromStored } from '#/utils/plainDates';
import { PATIENT_INFO_LINK_IDS } from '../questionnaire/questionnaire';
import {
  extractResponseValues,
  type QuestionnaireResponse,
  type ResponseValues,
} from '../questionnaire/questionnaireResponse';
import { nameAnswers } from './answerNames';

/** As the patient's record has it. */
type PatientPrefill = {
  [Name in 'firstName' | 'lastName' | 'middleName' | 'dateOfBirth' | 'gender']?: string | null;
};

/** The initial values of a questionnaire's form: the stored answers, and else what is known of the patient. */
export const buildInitialValues = (
  response?: QuestionnaireResponse,
  { firstName, lastName, middleName, dateOfBirth, gender }: PatientPrefill = {},
): ResponseValues => {
  const ids = PATIENT_INFO_LINK_IDS;
  const known = {
    [ids.firstName]: firstName,
    [ids.lastName]: lastName,
    [ids.middleName]: middleName,
    [ids.dateOfBirth]: plainDateFromStored(dateOfBirth)?.toString(),
    [ids.gender]: normalizeGender(gender),
  };
  return nameAnswers({
    ...Object.fromEntries(Object.entries(known).filter(([, value]) => value)),
    ...(response && extractResponseValues(response)),
  });
};
