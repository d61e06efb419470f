/*
 * Turns a group of audit rows into its headline and the time since its last activity.
 * `useGroupHeader` is the entry: it returns the headline as an element and the time as text.
 * `Headline` first tidies the rows, then takes one of two paths: a group with a payment gets a
 * template chosen by kind and operation, while other groups are condensed by `summarizeRows` and
 * worded by the kind of summary. Both paths end in `renderSentence`, which fills the placeholders,
 * and both use `transferOf` for transfers between wallets.
 */
import { useValue } from '@legendapp/state/react';
import type { AuditLogRow } from '@quorvelane/domain/auditEntries';
import {
  isOfKind,
  WALLET_TRANSFER_IN_KINDS,
  WALLET_TRANSFER_KINDS,
  WALLET_TRANSFER_OUT_KINDS,
} from '@quorvelane/domain/transactionKinds';
import { serverNow } from '#/library/api/serverClock';
import { minute$ } from '#/library/locale/deviceLocale';
import { formatHumanTime } from '#/library/locale/formatHumanTime';
import { useLocale } from '#/library/locale/LocaleProvider';
import { keepHourWhole } from '#/utils/keepHourWhole';
import { isAuditMetadataV2 } from '../labels/auditRows';
import { prepare } from '../model/changes';
import {
  type AuditGroupPayment,
  type AuditRowGroup,
  isPaymentShare,
  metadataOf,
  paymentParties,
} from '../model/groups';
import { AuditWalletName } from './AuditWalletName';
import { COPY, paymentHeadlineTemplate, pick } from './copy';
import { Money } from './Money';
import { genderOfActor, tidyMetadata, toCurrency, toNumber, toText } from './metadata';
import { Name } from './Name';
import { namesOf, renderSentence } from './renderSentence';
import { memberOf } from './rowTemplates';
import { type Summary, summarizeRows } from './summarizeRows';

type HeadlineProps = { group: AuditRowGroup; rows: readonly AuditLogRow[] };

/**
 * Returns a copy with cleaned metadata and leaves the given row as it was. Rows with metadata of
 * another form pass through unchanged.
 */
const tidyRow = (row: AuditLogRow): AuditLogRow =>
  isAuditMetadataV2(row.metadata) ? { ...row, metadata: tidyMetadata(row.metadata) } : row;

/**
 * The gender is wrapped as metadata so that `genderOfActor` can check it: anything but "female" or
 * "male" becomes null. An empty name becomes null too, which tells `renderSentence` that there is
 * no actor to name.
 */
const whoOf = ({ performedByUserName, actorGender }: AuditRowGroup) => ({
  actorName: performedByUserName || null,
  gender: genderOfActor({ v: 2, actor: { gender: actorGender } }),
});

/** Amounts and wallets of a transfer, from its two transactions. */
const transferOf = (rows: readonly AuditLogRow[]) => {
  const legs = rows.map((row) => metadataOf(row)?.snapshot);
  // Wallet names from all rows together; if two rows name the same wallet, the later one wins.
  const names = Object.assign({}, ...rows.map((row) => metadataOf(row)?.related?.names));
  // The legs are found by kind, not by position, so the order of the rows doesn't matter. Either
  // may be undefined, and its amount and currency then become null.
  const sent = legs.find((leg) => isOfKind(WALLET_TRANSFER_OUT_KINDS, leg?.kind));
  const received = legs.find((leg) => isOfKind(WALLET_TRANSFER_IN_KINDS, leg?.kind));
  const moneyOf = (leg: typeof sent) => <Money amount={toNumber(leg?.amount)} currency={toCurrency(leg?.currency)} />;
  const walletOf = (leg: typeof sent) => (
    <AuditWalletName walletId={toText(leg?.wallet_id)} currency={toCurrency(leg?.currency)} names={names} />
  );
  // The received amount is worth telling only if the currency changed. 500 USD that arrive as 450
  // EUR give `received: 450`; 500 USD to another USD wallet give null, and the sentence drops that
  // part.
  const isExchanged = received && received.currency !== sent?.currency;
  // `tokens` are the elements to show, `optional` the plain values behind them. Both are needed,
  // since an element is never empty and can't show whether its amount is absent.
  return {
    tokens: { amount: moneyOf(sent), from: walletOf(sent), to: walletOf(received), received: moneyOf(received) },
    optional: { amount: toNumber(sent?.amount), received: isExchanged ? toNumber(received.amount) : null },
  };
};

/** "مخبر النور", also for a lab that is called "النور" alone. */
const labOf = (rows: readonly AuditLogRow[]) => {
  const { lab: word } = COPY.someone;
  const name = rows.map((row) => metadataOf(row)?.related?.lab?.name).find(Boolean);
  // Without a name the plain word for a lab stands alone, not wrapped in `Name`.
  if (!name) return word;
  return <Name>{name.startsWith(word) ? name : `${word} ${name}`}</Name>;
};

/**
 * Prepares tokens for every kind of payment at once, and `renderSentence` uses those that the
 * template mentions. For a payment without transfer legs, the tokens from `transferOf` merely go
 * unused.
 */
function PaymentHeadline({ group, rows, payment }: HeadlineProps & { payment: AuditGroupPayment }) {
  const { kind, operation } = payment;
  const { patient, payeeName } = paymentParties(rows, payment);
  const template = paymentHeadlineTemplate({ operation, kind, hasPayee: payeeName !== null });
  // The first share that knows the patient's gender decides the agreement. If none does, the
  // gender is null and the words keep their masculine form.
  const share = rows.find((row) => isPaymentShare(row, payment) && metadataOf(row)?.related?.patient?.gender);
  // `Object.hasOwn` keeps a kind that happens to match an inherited property, such as
  // "constructor", from being taken for a text. Unknown kinds get `other`.
  const { payments } = COPY.group.payment;
  const context = {
    ...whoOf(group),
    patient: { gender: metadataOf(share ?? ({} as AuditLogRow))?.related?.patient?.gender ?? null },
    words: {
      payment: kind && Object.hasOwn(payments, kind) ? payments[kind as keyof typeof payments] : payments.other,
    },
  };
  const { tokens, optional } = transferOf(rows);
  return renderSentence(
    context,
    template,
    {
      ...tokens,
      patient: patient && <Name link={{ entity: 'patient', patientId: patient.id }}>{patient.name}</Name>,
      lab: labOf(rows),
      payee: payeeName ? <Name>{payeeName}</Name> : COPY.someone.payee,
    },
    { ...optional, patient: patient?.name },
  );
}

const isTransferLeg = (row: AuditLogRow) => isOfKind(WALLET_TRANSFER_KINDS, metadataOf(row)?.snapshot?.kind);

/** The template that adds the patient or service of the changed records, if they share one. */
const placeOf = ({ deeds, about, service, isPaidByPatient }: Extract<Summary, { kind: 'deeds' }>): string => {
  // A service takes precedence over a patient. The returned template still holds `{things}`, which
  // the caller replaces.
  const { ofService, inService, byPatient, ofPatient } = COPY.group;
  if (service) {
    // `another` is set once there are two deeds. A single "added" gets `ofService.added`; "added"
    // with "edited", or a single "edited", gets `inService`.
    const [verb, another] = deeds.map((deed) => deed.verb);
    return (verb === 'added' || verb === 'deleted') && !another ? ofService[verb] : inService;
  }
  if (!about) return '{things}';
  return isPaidByPatient ? byPatient : ofPatient;
};

function SummaryHeadline({ group, rows }: HeadlineProps) {
  const { numberFormatter, listFormatterOf } = useLocale();
  const who = whoOf(group);
  // Catches edits to the legs of a transfer, which have no `group.payment`. It relies on at least
  // one row, as `every` is true for an empty list.
  if (rows.every(isTransferLeg)) return renderSentence(who, COPY.group.transferEdited, transferOf(rows).tokens);

  const summary = summarizeRows(rows, {
    formatCount: (count) => numberFormatter.format(count),
    joinTexts: (texts) => listFormatterOf('conjunction').format(texts),
    isCut: Boolean(group.passedOver),
  });
  const { about } = summary;
  // Without a common record, bare metadata still yields tokens with the words for unknown names;
  // they appear only if the template asks for them.
  const { context, patient, treatmentType } = namesOf({ ...who, metadata: about ?? { v: 2 } });
  const tokens = { patient, treatmentType, member: about && memberOf(about) };
  switch (summary.kind) {
    case 'together': {
      const { verb, tableName, others } = summary;
      const things = COPY.group.together[tableName].replace('{others}', others);
      return renderSentence({ ...context, words: { things } }, COPY.group[verb], tokens);
    }
    case 'deeds': {
      const [first, ...others] = summary.deeds;
      // Later deeds follow as "and" plus their own verb in the actor's gender. `actor: null` keeps
      // the name from being repeated.
      const further = others.map(
        ({ verb, things }) =>
          COPY.group.and + prepare(pick(COPY.group[verb], who.gender), { actor: null }).replace('{things}', things),
      );
      const { service } = summary;
      // The deeds are joined before they enter the place template, so the patient or service
      // applies to the whole list, not just the last deed.
      const things = placeOf(summary).replace('{things}', [first?.things, ...further].join(''));
      return renderSentence({ ...context, words: { things } }, COPY.group[first?.verb ?? 'edited'], {
        ...tokens,
        service: service && <Name sensitive={false}>{service}</Name>,
      });
    }
    case 'mixed': {
      const { changes, areas } = summary;
      return renderSentence(
        { ...context, words: { changes, areas } },
        about ? COPY.group.changesOfPatient : COPY.group.changes,
        tokens,
      );
    }
    default:
      // The other kinds serve directly as keys of `COPY.group`, so a new kind needs a text of the
      // same name there or a case above.
      return renderSentence(context, COPY.group[summary.kind], tokens);
  }
}

function Headline({ group, rows }: HeadlineProps) {
  // Must come before either headline, which call string methods on names: a lab name that is a
  // number would make `startsWith` throw.
  const tidy = rows.map(tidyRow);
  return group.payment ? (
    <PaymentHeadline group={group} rows={tidy} payment={group.payment} />
  ) : (
    <SummaryHeadline group={group} rows={tidy} />
  );
}

/** The headline of a group, and how long ago the write was. */
export const useGroupHeader = (group: AuditRowGroup, rows: readonly AuditLogRow[]) => {
  const { locale, hourMinuteFormatter } = useLocale();
  // The value isn't used; reading it renders the header again when the minute changes, so the
  // relative time doesn't stand still.
  useValue(minute$);
  // A date that can't be parsed gives NaN below and an empty text instead of reaching the
  // formatter.
  const instant = new Date(group.lastActivityAt);
  return {
    header: <Headline group={group} rows={rows} />,
    relative: Number.isNaN(instant.getTime())
      ? ''
      : keepHourWhole(formatHumanTime(instant, new Date(serverNow()), hourMinuteFormatter, locale)),
  };
};

/** A transfer between wallets needs no rows below its headline, which has all their data. */
export const isWalletTransferGroup = ({ payment }: AuditRowGroup): boolean => payment?.kind === 'wallet_transfer';
