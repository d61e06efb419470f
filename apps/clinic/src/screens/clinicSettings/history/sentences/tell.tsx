import type { AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { Fragment, type ReactNode } from 'react';
import type { GenderedText } from '#/library/user/gendered';
import { prepare } from '../model/changes';
import { COPY, pick, type ReaderGender } from './copy';
import { Line } from './Line';
import { type Patient, patientOf, toText, treatmentNameOf } from './metadata';
import { Name } from './Name';

/** Who did it, and to whom: what the words of a sentence follow. */
export type Told = {
  gender: ReaderGender;
  /** None below a headline, which names them. */
  actorName: string | null;
  patient?: Pick<Patient, 'gender'>;
  /** Its name begins with that word, as "معالجة لبّية", or stands for a missing one. */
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

/** Lets the words around the placeholders agree with what comes into them. */
const agree = (template: string, { actorName, patient, isCalledTreatment }: Told) => {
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
 *     tell(input, COPY.rows.treatments.insert, { patient, treatmentType, amount }, { amount: null })
 *
 * `optional` names what the sentence can do without, and is taken out of it where it is empty.
 */
export const tell = (
  told: Told,
  entry: GenderedText,
  tokens: Readonly<Record<string, ReactNode>> = {},
  optional: Readonly<Record<string, unknown>> = {},
) => {
  const { actorName, gender } = told;
  let template = pick(entry, gender);
  for (const [name, words] of Object.entries(told.words ?? {})) template = template.replace(`{${name}}`, words ?? '');
  template = prepare(template, { ...optional, actor: actorName });
  const all: Readonly<Record<string, ReactNode>> = { ...tokens, actor: actorName ? <Name>{actorName}</Name> : null };
  return (
    <Line>
      {agree(template, told)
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

type Names = { told: Told; patient: ReactNode; treatmentType: ReactNode };

/** Patient and treatment of a row as links, with the words that agree with them. */
export const namesOf = (
  { metadata, gender, actorName }: Pick<RowTemplateInput, 'metadata' | 'gender' | 'actorName'>,
  own: { patientId?: unknown; treatmentId?: unknown } = {},
): Names => {
  const patient = patientOf(metadata, own.patientId);
  const treatmentName = treatmentNameOf(metadata) ?? COPY.unknownTreatment;
  const treatmentId = metadata.related?.treatment?.id ?? toText(own.treatmentId);
  return {
    told: { gender, actorName, patient, isCalledTreatment: treatmentName.startsWith(COPY.unknownTreatment) },
    patient: <Name link={{ entity: 'patient', patientId: patient.id }}>{patient.name ?? COPY.unknownPatient}</Name>,
    treatmentType: <Name link={{ entity: 'treatment', patientId: patient.id, treatmentId }}>{treatmentName}</Name>,
  };
};
