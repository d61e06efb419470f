import type { Coding, Questionnaire, QuestionnaireItem } from './questionnaire';

/** What is stored of an answer: exactly one of these. */
type StoredAnswer = {
  valueBoolean?: boolean;
  valueString?: string;
  valueInteger?: number | null;
  valueDecimal?: number | null;
  valueDate?: string;
  valueDateTime?: string;
  valueCoding?: Coding;
};

type QuestionnaireResponseItem = {
  linkId: string;
  text?: string;
  answer?: readonly StoredAnswer[];
  item?: readonly QuestionnaireResponseItem[];
};

/** The answers, item by item as the questionnaire has them. */
export type QuestionnaireResponse = {
  resourceType: 'QuestionnaireResponse';
  status: 'in-progress' | 'completed';
  item: readonly QuestionnaireResponseItem[];
};

export type ResponseValue = boolean | number | string | Coding | null | undefined;
/** The answers by `linkId`, as a form holds them. Absent, null and the empty text are no answer. */
export type ResponseValues = Record<string, ResponseValue>;

export const isAnswered = (value: ResponseValue): boolean => value !== undefined && value !== null && value !== '';

const toStoredAnswer = (type: string, value: NonNullable<ResponseValue>): StoredAnswer => {
  switch (type) {
    case 'boolean':
      return { valueBoolean: Boolean(value) };
    case 'integer':
      return { valueInteger: typeof value === 'number' ? value : Number.parseInt(String(value), 10) };
    case 'decimal':
      return { valueDecimal: typeof value === 'number' ? value : Number.parseFloat(String(value)) };
    case 'date':
      return { valueDate: String(value) };
    case 'dateTime':
      return { valueDateTime: String(value) };
    case 'choice':
    case 'open-choice':
      return { valueCoding: typeof value === 'object' ? value : { code: String(value) } };
    default:
      return { valueString: String(value) };
  }
};

/** The answers of a form, as they are stored. */
export const buildResponseFromValues = (
  questionnaire: Questionnaire,
  values: ResponseValues,
): QuestionnaireResponse => {
  const respond = ({ linkId, text, type, item: children }: QuestionnaireItem): QuestionnaireResponseItem => {
    const value = values[linkId];
    const named = text ? { linkId, text } : { linkId };
    if (type === 'group' && children?.length) return { ...named, item: children.map(respond) };
    return isAnswered(value)
      ? { ...named, answer: [toStoredAnswer(type, value as NonNullable<ResponseValue>)] }
      : named;
  };
  return {
    resourceType: 'QuestionnaireResponse',
    status: 'in-progress',
    item: (questionnaire.item ?? []).map(respond),
  };
};

export const createEmptyResponse = (questionnaire: Questionnaire): QuestionnaireResponse =>
  buildResponseFromValues(questionnaire, {});

/** The stored answers as values for a form. A choice becomes its code. */
export const extractResponseValues = (response: QuestionnaireResponse): ResponseValues => {
  const values: ResponseValues = {};
  const extract = ({ linkId, answer, item: children }: QuestionnaireResponseItem) => {
    const stored = answer?.[0];
    const value =
      stored?.valueBoolean ??
      stored?.valueString ??
      stored?.valueInteger ??
      stored?.valueDecimal ??
      stored?.valueDate ??
      stored?.valueDateTime ??
      stored?.valueCoding?.code;
    if (value !== undefined && value !== null) values[linkId] = value;
    children?.forEach(extract);
  };
  response.item?.forEach(extract);
  return values;
};

/** Parses stored answers; undefined if they can't be read. */
export const parseResponse = (json: string | null | undefined): QuestionnaireResponse | undefined => {
  try {
    const response: QuestionnaireResponse = JSON.parse(json ?? '');
    // A trial, so that damaged answers fail here and not while the form is rendered.
    extractResponseValues(response);
    return response;
  } catch {
    return undefined;
  }
};
