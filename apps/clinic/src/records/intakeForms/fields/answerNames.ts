import type { ResponseValues } from '../questionnaire/questionnaireResponse';

/*
 * The form library reads names as paths: "1" is a place in a list, "1.2" a value within another. Questionnaires that
 * were written elsewhere number their questions just so; these get a name without dots, which is no number.
 */
const MARK = 'id:';
const isPath = (linkId: string) => /^\d+$|[.[\]]/.test(linkId) || linkId.startsWith(MARK);

/** The name of a question's field: its `linkId`, unless that would be read as a path. */
export const nameAnswer = (linkId: string) =>
  isPath(linkId) ? MARK + encodeURIComponent(linkId).replaceAll('.', '%2E') : linkId;

const linkIdOf = (name: string) => (name.startsWith(MARK) ? decodeURIComponent(name.slice(MARK.length)) : name);

const rename = (values: ResponseValues, nameOf: (name: string) => string): ResponseValues =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [nameOf(name), value]));

export const nameAnswers = (answers: ResponseValues) => rename(answers, nameAnswer);
export const readNamedAnswers = (values: ResponseValues) => rename(values, linkIdOf);
