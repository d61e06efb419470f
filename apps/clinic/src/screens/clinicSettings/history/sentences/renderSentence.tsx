import type { AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { Fragment, type ReactNode } from 'react';
import type { GenderedText } from '#/library/user/gendered';
import { prepare } from '../model/changes';
import { COPY, pick, type ReaderGender } from './copy';
import { Line } from './Line';
import { type Patient, patientOf, toText, treatmentNameOf } from './metadata';
import { Name } from './Name';

/** What the words of a sentence depend on: the actor, the patient and the treatment. */
type SentenceContext = {
  gender: ReaderGender;
  /** Null below a headline, which names the actor. */
  actorName: string | null;
  patient?: Pick<Patient, 'gender'>;
  /** Whether the treatment's name already begins with "معالجة", as "معالجة لبّية" does. */
  isCalledTreatment?: boolean;
  /** Texts of `COPY` that complete this one, by placeholder; they may hold placeholders themselves. */
  words?: Readonly<Record<string, string | undefined>>;
};

export type RowTemplateInput = {
  operation: string;
  metadata: AuditMetadataV2;
  gender: ReaderGender;
  locale: string;
  actorName: string | null;
  paymentShare: boolean;
};

/** Makes the words around placeholders agree with the names that fill them. */
const agree = (template: string, { actorName, patient, isCalledTreatment }: SentenceContext) => {
  let words = template;
  if (patient?.gender === 'female') words = words.replace(/مريض(?=\s|$)/g, 'مريضة');
  if (isCalledTreatment) words = words.replace(/معالجة (?=\{treatmentType\})/g, '');
  // "أضاف المريض سامر" could also say that Samer added something: the ending shows that he didn't.
  if (!actorName) words = words.replace(/^(\S+ المريضة?)(?= \{patient\})/, '$1َ');
  return words;
};

/**
 * One sentence of `COPY`, with its placeholders filled.
 *
 *     renderSentence(input, COPY.rows.treatments.insert, { patient, treatmentType, amount }, { amount: null })
 *
 * `optional` has values that the sentence can do without: placeholders of empty ones are removed.
 */
export const renderSentence = (
  context: SentenceContext,
  entry: GenderedText,
  tokens: Readonly<Record<string, ReactNode>> = {},
  optional: Readonly<Record<string, unknown>> = {},
) => {
  const { actorName, gender } = context;
  let template = pick(entry, gender);
  for (const [name, words] of Object.entries(context.words ?? {}))
    template = template.replace(`{${name}}`, words ?? '');
  template = prepare(template, { ...optional, actor: actorName });
  const all: Readonly<Record<string, ReactNode>> = { ...tokens, actor: actorName ? <Name>{actorName}</Name> : null };
  return (
    <Line>
      {agree(template, context)
        .split(/(\{[a-zA-Z]+\})/)
        .filter(Boolean)
        .map((piece, index) => {
          const name = /^\{([a-zA-Z]+)\}$/.exec(piece)?.[1];
          // biome-ignore lint/suspicious/noArrayIndexKey: a sentence keeps its pieces
          return <Fragment key={index}>{name ? all[name] : piece}</Fragment>;
        })}
    </Line>
  );
};

type Names = { context: SentenceContext; patient: ReactNode; treatmentType: ReactNode };

/** Patient and treatment of a row as links, and the context for a sentence that names them. */
export const namesOf = (
  { metadata, gender, actorName }: Pick<RowTemplateInput, 'metadata' | 'gender' | 'actorName'>,
  own: { patientId?: unknown; treatmentId?: unknown } = {},
): Names => {
  const patient = patientOf(metadata, own.patientId);
  const treatmentName = treatmentNameOf(metadata) ?? COPY.unknownTreatment;
  const treatmentId = metadata.related?.treatment?.id ?? toText(own.treatmentId);
  return {
    context: { gender, actorName, patient, isCalledTreatment: treatmentName.startsWith(COPY.unknownTreatment) },
    patient: <Name link={{ entity: 'patient', patientId: patient.id }}>{patient.name ?? COPY.unknownPatient}</Name>,
    treatmentType: <Name link={{ entity: 'treatment', patientId: patient.id, treatmentId }}>{treatmentName}</Name>,
  };
};
