/*
 * Turns one row of the audit log into a sentence. A template picks an entry from COPY by the row's
 * operation and by what its diff holds, builds the tokens from the snapshot and the related
 * records, and hands both to renderSentence. Many updates then go through `above`, which gets the
 * fields that the sentence has already told, so that the list below it holds just the rest.
 * ROW_TEMPLATES finds the template by table name, and genericTemplate makes one for a table
 * without an entry there. The templates keep nothing between calls.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import type { ReactNode } from 'react';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import type { GenderedText } from '#/library/user/gendered';
import { getFullName } from '#/utils/getFullName';
import { formatFieldValue } from '../labels/formatFieldValue';
import { CANCELLED_STATUS, classifyFieldChange, isEmptyValue, rowTitle } from '../model/changes';
import { AuditWalletName } from './AuditWalletName';
import { ARCHIVE_FIELDS, archiveOf } from './archiveOf';
import { COPY, transactionLineTemplate } from './copy';
import { WithOtherFields } from './FieldChanges';
import { GenericRowLine, resourceOf, verbOf } from './GenericRowLine';
import { Money, moneyChange } from './Money';
import { patientOf, sayValue, titleOf, toCurrency, toNumber, toText, treatmentNameOf } from './metadata';
import { Name, Title } from './Name';
import { namesOf, type RowTemplateInput, renderSentence } from './renderSentence';
import { RESOURCE_NOUNS } from './resourceNouns';

type Template = (input: RowTemplateInput) => ReactNode;

/** The fields that a sentence about a changed price mentions itself. */
const MONEY_FIELDS = ['amount', 'currency'];

/** Puts a sentence above the changed fields that it doesn't mention. */
const above = (
  { metadata, locale }: RowTemplateInput,
  tableName: string,
  sentence: ReactNode,
  mentioned: readonly string[] = [],
) => (
  <WithOtherFields metadata={metadata} tableName={tableName} locale={locale} mentioned={mentioned}>
    {sentence}
  </WithOtherFields>
);

/**
 * Falls back to wording that suits any table. It takes gender and actor straight from the input,
 * so it needs no namesOf. It doesn't list changed fields: callers wrap it in `above` for updates.
 */
const generic = ({ operation, metadata, gender, actorName }: RowTemplateInput, tableName: string) => (
  <GenericRowLine
    operation={operation}
    tableName={tableName}
    gender={gender}
    actorName={actorName}
    metadata={metadata}
  />
);

/** For tables without sentences of their own. */
export const genericTemplate =
  (tableName: string): Template =>
  (input) => {
    const line = generic(input, tableName);
    if (input.operation !== 'UPDATE') return line;
    // If archiveOf finds that the row was archived or restored, the archive fields count as told
    // and stay out of the list.
    return above(input, tableName, line, archiveOf(input.metadata) ? ARCHIVE_FIELDS : []);
  };

/**
 * Gives the amount twice, as a plain value and as an element for the text. The element exists even
 * if the snapshot has no amount, so callers also pass the plain value to renderSentence: the
 * element alone can't show that something is missing.
 */
const amountOf = ({ snapshot }: RowTemplateInput['metadata']) => {
  const amount = toNumber(snapshot?.amount);
  return { amount, money: <Money amount={amount} currency={toCurrency(snapshot?.currency)} /> };
};

export const filesTemplate: Template = (input) => {
  const { operation, metadata } = input;
  const { collections } = COPY.rows.files;
  const collection = toText(metadata.snapshot?.collection);
  // Object.hasOwn keeps inherited keys out: a collection called `toString` would otherwise find a
  // function. `known` is the collection's own name, or falsy, in which case the general noun for
  // files is used.
  const known = collection && Object.hasOwn(collections, collection) && (collection as keyof typeof collections);
  const resource = known ? collections[known] : RESOURCE_NOUNS.files?.one;
  const sentences = COPY.genericRow.withoutTitle;
  const say = (entry: GenderedText) => renderSentence(input, entry, { resource });
  if (operation !== 'UPDATE') return say(operation === 'DELETE' ? sentences.delete : sentences.insert);
  const { before, after } = metadata.diff?.deleted_at ?? {};
  // A file can be deleted by an update that fills `deleted_at`, say from null to a date. If the
  // diff lacks this field, both sides are undefined, the two tests contradict each other, and the
  // row reads as a plain update.
  const isGone = isEmptyValue(before) && !isEmptyValue(after);
  // The plain update doesn't pass `deleted_at` as told, so a file that was brought back still
  // shows this field in the list.
  return isGone
    ? above(input, 'files', say(sentences.delete), ['deleted_at'])
    : above(input, 'files', say(sentences.update));
};

export const treatmentsTemplate: Template = (input) => {
  const { operation, metadata } = input;
  const { snapshot } = metadata;
  // The row is the treatment itself, so its own `id` serves as the treatment id. Rows of other
  // tables point to theirs with `treatment_id`.
  const own = { patientId: snapshot?.patient_profile_id, treatmentId: snapshot?.id };
  const { context, patient, treatmentType } = namesOf(input, own);
  const sentences = COPY.rows.treatments;
  if (operation === 'INSERT') {
    const { amount, money } = amountOf(metadata);
    return renderSentence(context, sentences.insert, { patient, treatmentType, amount: money }, { amount });
  }
  if (operation === 'DELETE') return renderSentence(context, sentences.delete, { patient, treatmentType });
  // Reached by updates alone. Without a change of price the general sentence is used and nothing
  // counts as told, so all that changed is left to the list.
  const change = moneyChange(metadata);
  if (!change)
    return above(input, 'treatments', renderSentence(context, sentences.updateGeneric, { patient, treatmentType }));
  // The keys of `change` become tokens, so they have to match the placeholders in the
  // `updateAmount` wording.
  const sentence = renderSentence(context, sentences.updateAmount, { patient, treatmentType, ...change });
  return above(input, 'treatments', sentence, MONEY_FIELDS);
};

export const patientProfilesTemplate: Template = (input) => {
  const { operation, metadata, gender, actorName } = input;
  const { id, first_name, last_name } = metadata.snapshot ?? {};
  // The row is the patient, so its own `id` goes to patientOf, and the link below uses the id that
  // comes back.
  const related = patientOf(metadata, id);
  // The name is read from the row's own columns, not from the related patient. The `||` also
  // catches an empty name, which `??` would let through.
  const name = getFullName({ first_name: toText(first_name), last_name: toText(last_name) }) || COPY.unknownPatient;
  const patient = <Name link={{ entity: 'patient', patientId: related.id }}>{name}</Name>;
  const sentences = COPY.rows.patient_profiles;
  // Builds the context by hand, with the related patient in it, where other templates about
  // patients get theirs from namesOf.
  const say = (entry: GenderedText) => renderSentence({ gender, actorName, patient: related }, entry, { patient });
  if (operation !== 'UPDATE') return say(operation === 'DELETE' ? sentences.delete : sentences.insert);
  const change = metadata.diff?.archived_at;
  // Stays undefined if `archived_at` didn't change. Any kind but the two below ends in the general
  // sentence, which doesn't pass `archived_at` as told, so a change of it isn't lost.
  const kind = change && classifyFieldChange('archived_at', change.before, change.after).kind;
  if (kind === 'flagSet') return above(input, 'patient_profiles', say(sentences.archived), ['archived_at']);
  if (kind === 'flagCleared') return above(input, 'patient_profiles', say(sentences.unarchived), ['archived_at']);
  return above(input, 'patient_profiles', say(sentences.updateGeneric));
};

export const patientPhoneNumbersTemplate: Template = (input) => {
  const { operation, metadata } = input;
  const { snapshot } = metadata;
  const { context, patient } = namesOf(input, { patientId: snapshot?.patient_profile_id });
  const value = toText(snapshot?.value);
  // Isolating the number from left to right keeps its digits and signs in order inside Arabic
  // text. Without a number, `phone` stays falsy and no empty Name is made.
  const phone = value && <Name>{isolateLtr(value)}</Name>;
  const sentences = COPY.rows.patient_phone_numbers;
  const say = (entry: GenderedText) => renderSentence(context, entry, { patient, phone }, { phone: value });
  if (operation !== 'UPDATE') return say(operation === 'DELETE' ? sentences.delete : sentences.insert);
  return above(input, 'patient_phone_numbers', say(sentences.updateGeneric));
};

/**
 * Words a status by the labels of its table, because the same raw status may read differently
 * elsewhere. It isn't about a person, so the Name is marked as not sensitive.
 */
const statusOf = (tableName: string, status: unknown, locale: string) => (
  <Name sensitive={false}>{formatFieldValue(tableName, 'status', status, locale)}</Name>
);

export const labWorkItemsTemplate: Template = (input) => {
  const { operation, metadata, locale } = input;
  const table = 'lab_work_items';
  const { context, patient, treatmentType } = namesOf(input, { treatmentId: metadata.snapshot?.treatment_id });
  const sentences = COPY.rows.lab_work_items;
  if (operation === 'INSERT') return renderSentence(context, sentences.insert, { patient, treatmentType });
  if (operation === 'DELETE') return renderSentence(context, sentences.delete, { patient, treatmentType });
  const { status } = metadata.diff ?? {};
  // The status goes before the price. If one save changes both, the sentence tells the status, and
  // amount and currency stay in the list because they aren't passed as told.
  if (status) {
    const sentence = renderSentence(context, sentences.updateStatus, {
      patient,
      status: statusOf(table, status.after, locale),
    });
    // The dates that belong to the stages of the work count as told together with the status,
    // whichever status was set.
    return above(input, table, sentence, ['status', 'sent_to_lab_at', 'received_by_lab_at', 'completed_at']);
  }
  const change = moneyChange(metadata);
  // With neither a new status nor a new price, the generic line stands above the full list of
  // changes.
  if (!change) return above(input, table, generic(input, table));
  return above(input, table, renderSentence(context, sentences.updateAmount, { patient, ...change }), MONEY_FIELDS);
};

export const patientAppointmentsTemplate: Template = (input) => {
  const { operation, metadata, locale } = input;
  const table = 'patient_appointments';
  const { context, patient } = namesOf(input, { patientId: metadata.snapshot?.patient_profile_id });
  const startsAt = sayValue(table, 'starts_at', metadata, locale);
  // The lead-in is part of the value, so that both are left out together.
  const date = startsAt && `يوم ${startsAt}`;
  const sentences = COPY.rows.patient_appointments;
  // `date` is passed both as a token and as a plain value, so that the sentence can do without it
  // when the start is unknown.
  if (operation === 'INSERT') return renderSentence(context, sentences.insert, { patient, date }, { date });
  if (operation === 'DELETE') return renderSentence(context, sentences.delete, { patient });
  const { status } = metadata.diff ?? {};
  // Without a new status, for instance when just the time was moved, the sentence stays general
  // and the list below shows the new values.
  if (!status) return above(input, table, renderSentence(context, sentences.updateGeneric, { patient }));
  // Chooses among three wordings. The new status is tested first, then the old one: leaving the
  // cancelled status has a sentence of its own, whatever follows it. The remaining moves name the
  // new status.
  const sentence = () => {
    if (status.after === CANCELLED_STATUS)
      return renderSentence(context, sentences.cancelled, { patient, date }, { date });
    if (status.before === CANCELLED_STATUS)
      return renderSentence(context, sentences.uncancelled, { patient, date }, { date });
    return renderSentence(context, sentences.statusChanged, { patient, status: statusOf(table, status.after, locale) });
  };
  // `canceled_at` follows from cancelling or undoing it, so it counts as told with the status.
  return above(input, table, sentence(), ['status', 'canceled_at']);
};

/** For events with a reason: those without one are hidden. */
const statusEventsTemplate: Template = (input) => {
  const { context, patient } = namesOf(input);
  const reason = toText(input.metadata.snapshot?.reason);
  // A reason is free text that may tell something about the patient, so it is wrapped in
  // SensitiveText. An empty one stays falsy and gets no wrapper.
  const tokens = { patient, reason: reason && <SensitiveText>{reason}</SensitiveText> };
  return renderSentence(context, COPY.rows.patient_appointment_status_events.insert, tokens, { reason });
};

export const treatmentDiscountsTemplate: Template = (input) => {
  const { operation, metadata, locale } = input;
  const { context, patient, treatmentType } = namesOf(input, { treatmentId: metadata.snapshot?.treatment_id });
  const sentences = COPY.rows.treatment_discounts;
  // An update is handled before any value is worked out: its sentence doesn't give the discount,
  // and the list below shows what changed.
  if (operation === 'UPDATE') {
    return above(input, 'treatment_discounts', renderSentence(context, sentences.update, { patient, treatmentType }));
  }
  const amount = toNumber(metadata.snapshot?.value);
  // The currency is taken from the related treatment, not from the discount's own row, and is null
  // if that treatment is missing.
  const currency = metadata.related?.treatment?.currency ?? null;
  const isRatio = metadata.snapshot?.type === 'ratio';
  // Without its currency an amount says nothing.
  const value = isRatio || currency ? amount : null;
  // A ratio is worded by sayValue, an amount by Money. Take a stored value of 10: as a ratio,
  // `value` is 10 even without a currency. As an amount without a currency, `value` is null,
  // although `said` still holds an element. The null is what tells renderSentence that there is
  // nothing to say.
  const said = isRatio ? (
    sayValue('treatment_discounts', 'value', metadata, locale)
  ) : (
    <Money amount={amount} currency={currency} />
  );
  const entry = operation === 'DELETE' ? sentences.delete : sentences.insert;
  return renderSentence(context, entry, { patient, treatmentType, value: said }, { value });
};

export const defaultWalletNamesTemplate: Template = (input) => {
  const { currency, name } = input.metadata.snapshot ?? {};
  // The row has a currency and a name but no wallet id, so the wallet is identified by its
  // currency.
  const wallet = <AuditWalletName walletId={null} currency={toCurrency(currency)} unnamed />;
  const { reset, rename } = COPY.rows.default_wallet_names;
  // Deleting the row takes the chosen name away, hence the wording of a reset. Inserting and
  // updating both read as giving a name.
  if (input.operation === 'DELETE') return renderSentence(input, reset, { wallet });
  return renderSentence(input, rename, {
    wallet,
    name: <Name sensitive={false}>{toText(name) ?? COPY.someone.member}</Name>,
  });
};

/**
 * Serves five tables, so it must not rely on columns or wording that belong to one of them.
 */
export const otherCurrencyAmountTemplate: Template = (input) => {
  const { operation, metadata } = input;
  const sentences = COPY.rows.other_currency_amounts;
  // `change` is false for inserts and deletes, and moneyChange runs for updates alone.
  const change = operation === 'UPDATE' && moneyChange(metadata);
  if (change) return renderSentence(input, sentences.updateAmount, change);
  const { amount, money } = amountOf(metadata);
  return renderSentence(
    input,
    operation === 'DELETE' ? sentences.delete : sentences.insert,
    { amount: money },
    { amount },
  );
};

/** The noun for a transaction; with `hasPatient`, the patient's name follows it. */
const moneyWords = (kind: string | null, hasPatient: boolean) => {
  const words: Readonly<Record<string, string>> = COPY.money[hasPatient ? 'ofPatient' : 'alone'];
  // A missing kind, an unknown one and one that matches just an inherited key all end at `other`,
  // so a sentence gets a noun in each case.
  return (kind && Object.hasOwn(words, kind) && words[kind]) || words.other;
};

export const transactionsTemplate: Template = (input) => {
  const { operation, metadata, paymentShare } = input;
  const { snapshot } = metadata;
  const own = { patientId: snapshot?.patient_profile_id, treatmentId: snapshot?.treatment_id };
  const { context, patient, treatmentType } = namesOf(input, own);
  const { amount, money } = amountOf(metadata);
  const kind = toText(snapshot?.kind);
  // Tests the name and not the id: a patient known by id alone can't be named, so the wording
  // without a patient is chosen.
  const hasPatient = patientOf(metadata).name !== null;
  const category = sayValue('transactions', 'expense_category_id', metadata, input.locale);
  const payee = sayValue('transactions', 'payee_organization_association_id', metadata, input.locale);
  // Built once for all wordings below, which use the tokens they have placeholders for. The payee
  // has a general word to fall back on. `category` has none and may be empty, which is why `say`
  // also passes it as a plain value.
  const tokens = {
    patient,
    treatmentType,
    amount: money,
    category,
    payee: payee ? <Name>{payee}</Name> : COPY.someone.payee,
    wallet: (
      <AuditWalletName
        walletId={toText(snapshot?.wallet_id)}
        currency={toCurrency(snapshot?.currency)}
        names={metadata.related?.names}
      />
    ),
  };
  const sentences = COPY.rows.transactions;
  // Adds the noun for the kind as a word and merges the tokens. `more` is spread last, so a key
  // from moneyChange replaces a token of the same name.
  const say = (entry: GenderedText, more: Record<string, ReactNode> = {}) =>
    renderSentence(
      { ...context, words: { kind: moneyWords(kind, hasPatient) } },
      entry,
      { ...tokens, ...more },
      { amount, category },
    );

  if (operation === 'INSERT' || operation === 'DELETE') {
    // Describes the row by facts, so that the choice of wording stays in one place. `hasTreatment`
    // and `hasTreatmentName` are separate because a row can point to a treatment whose name isn't
    // known.
    const choice = transactionLineTemplate({
      operation,
      kind,
      inPaymentGroup: paymentShare,
      hasPatient,
      hasTreatment: toText(snapshot?.treatment_id) !== null,
      hasTreatmentName: treatmentNameOf(metadata) !== null,
      hasLabWork: toText(snapshot?.lab_work_item_id) !== null,
    });
    return say(choice?.template ?? (hasPatient ? sentences.deleteWithPatient : sentences.delete));
  }
  const change = moneyChange(metadata);
  if (!change) {
    const sentence = say(hasPatient ? sentences.updateGenericWithPatient : sentences.updateGeneric);
    return above(input, 'transactions', sentence);
  }
  // The pair of wordings differs just in whether the patient is named. `change` supplies the
  // tokens for the new price.
  const sentence = say(hasPatient ? sentences.updateAmountWithPatient : sentences.updateAmount, change);
  return above(input, 'transactions', sentence, MONEY_FIELDS);
};

/** For records that belong to a patient, or to one of their treatments. */
const makeBelongingTemplate =
  (tableName: string, place: 'ofPatient' | 'ofTreatment'): Template =>
  (input) => {
    const { operation, metadata, locale } = input;
    const { patient_profile_id: patientId, treatment_id: treatmentId } = metadata.snapshot ?? {};
    // Both ids are passed whichever `place` is set, since a row may hold either. `place` decides
    // only which group of sentences is used.
    const { context, patient, treatmentType } = namesOf(input, { patientId, treatmentId });
    const title = titleOf(tableName, metadata, locale);
    // The noun depends on the title too, so the title has to be worked out first.
    const resource = resourceOf(tableName, title);
    const sentence = renderSentence(
      context,
      COPY.rows[place][verbOf(operation, tableName)],
      { patient, treatmentType, resource, title: title && <Title>{title}</Title> },
      { title, resource },
    );
    // Inserts and deletes are shown without a list, as only updates go through `above`.
    return operation === 'UPDATE' ? above(input, tableName, sentence) : sentence;
  };

/** Names the service of a step, since many services have steps with the same name. */
const stepsTemplate: Template = (input) => {
  const { operation, metadata } = input;
  const table = 'treatment_type_steps';
  // For a step, the name found here is that of its service. Without one the generic line is used,
  // since the `ofService` sentences would have nothing to put in that place.
  const service = treatmentNameOf(metadata);
  const title = rowTitle(metadata.snapshot) ?? null;
  const resource = resourceOf(table, title);
  const sentence = service
    ? renderSentence(
        input,
        COPY.rows.ofService[verbOf(operation, table)],
        { resource, title: title && <Title>{title}</Title>, service: <Name sensitive={false}>{service}</Name> },
        { title, resource },
      )
    : generic(input, table);
  return operation === 'UPDATE' ? above(input, table, sentence) : sentence;
};

/** For a payment group that was changed without its transactions, such as its note. */
const paymentGroupsTemplate: Template = (input) => {
  const { operation, metadata } = input;
  const table = 'payment_groups';
  const kind = toText(metadata.snapshot?.kind);
  const { payments } = COPY.group.payment;
  const payment = kind && Object.hasOwn(payments, kind) ? payments[kind as keyof typeof payments] : '';
  const { context, patient } = namesOf(input);
  // Asks for two things: a wording with a place for the patient, and a name to put there. If
  // either is missing, the generic line is used.
  const isNamed = payment.includes('{patient}') && patientOf(metadata).name !== null;
  // `payment` goes in as a word rather than a token, because it contains the `{patient}`
  // placeholder that the tokens still have to fill.
  const sentence = isNamed
    ? renderSentence(
        { ...context, words: { resource: payment } },
        COPY.genericRow.withoutTitle[verbOf(operation, table)],
        { patient },
      )
    : generic(input, table);
  return operation === 'UPDATE' ? above(input, table, sentence) : sentence;
};

const todosTemplate: Template = (input) => {
  const { operation, metadata } = input;
  // Undefined for inserts, deletes and updates that leave `completed_at` alone. These get the
  // generic line, with the list of changes if they are updates.
  const change = operation === 'UPDATE' ? metadata.diff?.completed_at : undefined;
  if (!change) return operation === 'UPDATE' ? above(input, 'todos', generic(input, 'todos')) : generic(input, 'todos');
  const title = rowTitle(metadata.snapshot);
  // Emptying `completed_at` reopens the task. Any other change of it reads as completing it.
  const entry = isEmptyValue(change.after) ? COPY.rows.todos.reopened : COPY.rows.todos.completed;
  const sentence = renderSentence(input, entry, { title: title && <Title>{title}</Title> }, { title });
  return above(input, 'todos', sentence, ['completed_at']);
};

/** The name of the row's member, whom some tables reference by user id and others by member id. */
const memberNameOf = ({ snapshot, related }: RowTemplateInput['metadata']): string | null => {
  const { id, user_id, organization_association_id } = snapshot ?? {};
  // The order decides who is named: first the user id, then the member id, then the row's own id,
  // which counts when the row is the member itself. Missing ids are dropped before the lookup.
  const ids = [user_id, organization_association_id, id].filter((one) => typeof one === 'string');
  // Takes the first id that has a name. If `user_id` is `a`, the member id is `b`, and only `b` is
  // in `memberNames`, the lookups give undefined and then the name of `b`, which is returned.
  return ids.map((one) => related?.memberNames?.[one]).find(Boolean) ?? null;
};

/**
 * Falls back to the general word for a member, so that a sentence about one can be said without
 * knowing the name.
 */
export const memberOf = (metadata: RowTemplateInput['metadata']) => {
  const name = memberNameOf(metadata);
  return name ? <Name>{name}</Name> : COPY.someone.member;
};

const permissionOverridesTemplate: Template = (input) => {
  const { operation, metadata, locale } = input;
  // The order of the two fields matters, because the results are taken apart by position. The
  // resource is stored in the field `on`.
  const [resource, action] = ['on', 'action'].map((field) => sayValue('permission_overrides', field, metadata, locale));
  // A missing part is dropped together with its dash: if just the action is known, it stands
  // alone.
  const right = [resource, action].filter(Boolean).join(' – ');
  // Without an actor, a second set of sentences with the same three keys is used.
  const { allow, deny, reset } = COPY.rows[input.actorName ? 'permission_overrides' : 'changedRights'];
  // Any effect but `deny` reads as allowing. A deletion ignores the effect, since the exception
  // itself goes away.
  const given = metadata.snapshot?.effect === 'deny' ? deny : allow;
  return renderSentence(
    input,
    operation === 'DELETE' ? reset : given,
    { member: memberOf(metadata), right },
    { right },
  );
};

const membersTemplate: Template = (input) => {
  const { operation, metadata } = input;
  const table = 'user_organization_associations';
  const sentences = COPY.rows[table];
  const say = (entry: GenderedText) => renderSentence(input, entry, { member: memberOf(metadata) });
  // Accepting an invitation inserts one's own row.
  if (operation === 'INSERT' && metadata.snapshot?.joined_using_invite_id) {
    // Whoever joins is the one who acted, so the member's own name stands in if the row has no
    // actor. This row must be caught before the plain insert below, which would tell it as someone
    // adding a member.
    const actorName = input.actorName ?? memberNameOf(metadata);
    return renderSentence({ ...input, actorName }, sentences.joined);
  }
  if (operation !== 'UPDATE') return say(operation === 'DELETE' ? sentences.delete : sentences.insert);
  // Disabling or enabling goes before a change of roles. If both happen in one save, the roles
  // still appear in the list, since only `disabled_at` is passed as told.
  const { disabled_at: disabled, roles } = metadata.diff ?? {};
  if (disabled) {
    return above(input, table, say(isEmptyValue(disabled.after) ? sentences.enabled : sentences.disabled), [
      'disabled_at',
    ]);
  }
  // `roles` picks the sentence but isn't passed as told, so the list still shows which roles
  // changed.
  return above(input, table, say(roles ? sentences.roles : sentences.update));
};

const invitesTemplate: Template = (input) => {
  const { operation, metadata } = input;
  const { invited_name, invited_phone, invited_email } = metadata.snapshot ?? {};
  const address = toText(invited_phone) ?? toText(invited_email);
  // The name is preferred, then the phone, then the email. Just the latter two are isolated from
  // left to right, as a name may be Arabic. If all are missing, a general word for the invited
  // person is used.
  const name = toText(invited_name) ?? (address && isolateLtr(address));
  const sentences = COPY.rows.user_organization_invites;
  const member = name ? <Name>{name}</Name> : COPY.someone.invited;
  const sentence = renderSentence(input, sentences[verbOf(operation, 'user_organization_invites')], { member });
  return operation === 'UPDATE' ? above(input, 'user_organization_invites', sentence) : sentence;
};

/** Templates by table. `genericTemplate` serves all others. */
export const ROW_TEMPLATES: Readonly<Record<string, Template>> = {
  files: filesTemplate,
  treatments: treatmentsTemplate,
  patient_profiles: patientProfilesTemplate,
  patient_phone_numbers: patientPhoneNumbersTemplate,
  lab_work_items: labWorkItemsTemplate,
  patient_appointments: patientAppointmentsTemplate,
  patient_appointment_status_events: statusEventsTemplate,
  treatment_discounts: treatmentDiscountsTemplate,
  default_wallet_names: defaultWalletNamesTemplate,
  transactions: transactionsTemplate,
  transaction_other_currency_amounts: otherCurrencyAmountTemplate,
  treatment_other_currency_amounts: otherCurrencyAmountTemplate,
  treatment_type_other_currency_amounts: otherCurrencyAmountTemplate,
  lab_service_other_currency_amounts: otherCurrencyAmountTemplate,
  lab_work_item_other_currency_amounts: otherCurrencyAmountTemplate,
  patient_documents: makeBelongingTemplate('patient_documents', 'ofPatient'),
  filled_forms: makeBelongingTemplate('filled_forms', 'ofPatient'),
  patient_profile_label_associations: makeBelongingTemplate('patient_profile_label_associations', 'ofPatient'),
  treatment_notes: makeBelongingTemplate('treatment_notes', 'ofTreatment'),
  treatment_label_associations: makeBelongingTemplate('treatment_label_associations', 'ofTreatment'),
  treatment_tooth_associations: makeBelongingTemplate('treatment_tooth_associations', 'ofTreatment'),
  treatment_type_steps: stepsTemplate,
  payment_groups: paymentGroupsTemplate,
  todos: todosTemplate,
  permission_overrides: permissionOverridesTemplate,
  user_organization_associations: membersTemplate,
  user_organization_invites: invitesTemplate,
};
