/*
 * Questionnaires and their answers are stored as JSON, as parts of the HL7 FHIR resources of the same names. Functions
 * here work on that JSON alone.
 */

export type Coding = { code: string; display?: string };

/** The label and the stored value of a choice; a bare text is both. */
export type AnswerOption = { valueCoding?: Coding; valueString?: string };

export type Condition = {
  /** The `linkId` of the question that it tests. */
  question: string;
  operator: 'exists' | '=' | '!=' | '>' | '<' | '>=' | '<=';
  answerBoolean?: boolean;
  answerString?: string;
  answerInteger?: number;
  answerDecimal?: number;
  answerCoding?: Coding;
  answerDate?: string;
};

type ItemType =
  'group' | 'string' | 'text' | 'boolean' | 'integer' | 'decimal' | 'date' | 'dateTime' | 'choice' | 'open-choice';

/** Whether questions of this type are answered by choosing an option. */
export const hasOptions = (type: string) => type === 'choice' || type === 'open-choice';

export type QuestionnaireItem = {
  /** Identifies the question and its answer; unique in the whole questionnaire. */
  linkId: string;
  text?: string;
  /** An `ItemType`, unless somebody else's application wrote it. */
  type: ItemType | (string & {});
  required?: boolean;
  readOnly?: boolean;
  answerOption?: readonly AnswerOption[];
  enableWhen?: readonly Condition[];
  enableBehavior?: 'all' | 'any';
  /** The questions of a group, which has no answer of its own. */
  item?: readonly QuestionnaireItem[];
};

export type Questionnaire = {
  resourceType: 'Questionnaire';
  status: string;
  title: string;
  /** The ids of the versions from which this one was made. */
  derivedFrom?: readonly string[];
  item?: readonly QuestionnaireItem[];
};

export const PATIENT_INFO_LINK_IDS = {
  group: 'patient-info',
  firstName: 'patient-first-name',
  lastName: 'patient-last-name',
  middleName: 'patient-middle-name',
  dateOfBirth: 'patient-date-of-birth',
  gender: 'patient-gender',
} as const;

/** A questionnaire with no questions but those about who the patient is, which the application answers. */
export const createEmptyQuestionnaire = (title: string): Questionnaire => {
  const ids = PATIENT_INFO_LINK_IDS;
  const known = { readOnly: true };
  return {
    resourceType: 'Questionnaire',
    status: 'active',
    title,
    item: [
      {
        linkId: ids.group,
        text: 'معلومات المريض',
        type: 'group',
        ...known,
        item: [
          { linkId: ids.firstName, text: 'الاسم الأول', type: 'string', required: true, ...known },
          { linkId: ids.lastName, text: 'اسم العائلة', type: 'string', ...known },
          { linkId: ids.middleName, text: 'اسم الأب', type: 'string', ...known },
          { linkId: ids.dateOfBirth, text: 'تاريخ الميلاد', type: 'date', ...known },
          {
            linkId: ids.gender,
            text: 'الجنس',
            type: 'choice',
            ...known,
            answerOption: [
              { valueCoding: { code: 'male', display: 'ذكر' } },
              { valueCoding: { code: 'female', display: 'أنثى' } },
            ],
          },
        ],
      },
    ],
  };
};
