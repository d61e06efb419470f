import { arabicLine, keepNumbersInOrder } from '@quorvelane/domain/arabic';
import type { AuditDiff, AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { MONEY_PAIRS } from '@quorvelane/domain/tables';
import { walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import { Fragment, type ReactNode } from 'react';
import { View } from 'react-native';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useWalletLabel } from '#/records/money/wallets/useWalletLabel';
import { EMPTY_VALUE, formatFieldValue } from '../labels/formatFieldValue';
import { getFieldLabel, isShownField, referencedTable } from '../labels/getFieldLabel';
import { classifyFieldChange, isEmptyValue } from '../model/changes';
import { wordDiff } from '../model/wordDiff';
import { moneyChange } from './Money';
import { surroundingsOf, toCurrency, toNumber, toText } from './metadata';
import { SpokenMark, spokenAs } from './SpokenMark';

type Change = AuditDiff[string];

const REMOVED = 'حُذف:';
const ADDED = 'أُضيف:';

const Removed = ({ children }: { children: ReactNode }) => (
  <Text className="text-error-600 text-sm line-through">
    <SpokenMark>{REMOVED}</SpokenMark>
    {children}
  </Text>
);

const Added = ({ children }: { children: ReactNode }) => (
  <Text className="text-sm text-success-600 underline">
    <SpokenMark>{ADDED}</SpokenMark>
    {children}
  </Text>
);

/** An edited text with its removed and added words marked. */
export const TextDiff = ({ before, after }: { before: string; after: string }) => {
  const parts = wordDiff(before, after);
  const spoken = parts.map(({ value, added, removed }) => `${added ? ADDED : removed ? REMOVED : ''} ${value}`);
  return (
    <SensitiveText className="text-sm" {...spokenAs(spoken.join(' '))}>
      {parts.map(({ value, added, removed }, index) => {
        const Part = added ? Added : removed ? Removed : Fragment;
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text have no other name
          <Fragment key={index}>
            {added && parts[index - 1]?.removed && ' '}
            <Part>{keepNumbersInOrder(value)}</Part>
          </Fragment>
        );
      })}
    </SensitiveText>
  );
};

// Without isolation, values in Latin letters would swap sides around the arrow.
const ISOLATE = '\u2068';
const END_ISOLATE = '\u2069';

const inOrder = (value: ReactNode) => (typeof value === 'string' ? keepNumbersInOrder(value) : value);

/**
 * The old value, an arrow and the new value, from right to left. A text takes its direction from its first letter:
 * without a mark before them, digits and Latin letters would put the new value first.
 */
const FromTo = ({ before, after }: { before: ReactNode; after: ReactNode }) => (
  <SensitiveText className="text-sm">
    {arabicLine(ISOLATE)}
    {inOrder(before)}
    {END_ISOLATE}
    <Text className="text-sm text-typography-500">{' ← '}</Text>
    {ISOLATE}
    {inOrder(after)}
    {END_ISOLATE}
  </SensitiveText>
);

/** The pair of amount and currency columns to which a field belongs; undefined for a currency without an amount. */
const moneyPairOf = (field: string, { snapshot, diff }: AuditMetadataV2) =>
  MONEY_PAIRS.find(([amount, currency]) => {
    const change = diff?.[amount];
    const amounts = change ? [change.before, change.after] : [snapshot?.[amount]];
    return (field === amount || field === currency) && amounts.some((value) => toNumber(value) !== null);
  });

type LineProps = { field: string; change: Change; tableName: string; locale: string; metadata: AuditMetadataV2 };

/** The wallet of a currency, which has no id. */
const DefaultWallet = ({ currency }: { currency: string }) => useWalletLabel().defaultWalletLabel(currency);

/** The default wallet in which a transaction's money was before the change, or after it. */
const defaultWalletOf = ({ snapshot, diff }: AuditMetadataV2, side: 'before' | 'after') => {
  const valueIn = (field: string) => (diff?.[field] ? diff[field][side] : snapshot?.[field]);
  const currency = walletCurrencyOf({
    kind: toText(valueIn('kind')),
    currency: toCurrency(valueIn('currency')),
    preferred_display_currency: toCurrency(valueIn('preferred_display_currency')),
  });
  return currency ? <DefaultWallet currency={currency} /> : EMPTY_VALUE;
};

function ChangedValue({ field, change: { before, after }, tableName, locale, metadata }: LineProps) {
  const pair = moneyPairOf(field, metadata);
  const money = pair && moneyChange(metadata, pair);
  if (money) return <FromTo before={money.oldAmount} after={money.newAmount} />;

  const say = (value: unknown) =>
    isEmptyValue(value) && !Array.isArray(value) && field !== 'unit'
      ? EMPTY_VALUE
      : formatFieldValue(tableName, field, value, locale, surroundingsOf(metadata)) || EMPTY_VALUE;
  if (tableName === 'transactions' && field === 'wallet_id') {
    const walletOf = (side: 'before' | 'after', id: unknown) => (id ? say(id) : defaultWalletOf(metadata, side));
    return <FromTo before={walletOf('before', before)} after={walletOf('after', after)} />;
  }
  const change = classifyFieldChange(field, before, after);
  if (change.kind === 'textEdited') return <TextDiff before={change.before} after={change.after} />;
  if (change.kind === 'list') {
    return (
      <SensitiveText className="text-sm">
        {change.removed.length > 0 && <Removed>{say(change.removed)}</Removed>}
        {change.removed.length > 0 && change.added.length > 0 && '، '}
        {change.added.length > 0 && <Added>{say(change.added)}</Added>}
      </SensitiveText>
    );
  }
  // Long texts, such as notes and answers to forms, in which a single word may have changed.
  const [old, young] = [say(before), say(after)];
  const isLong = typeof before === 'string' && typeof after === 'string' && old.length + young.length > 120;
  if (isLong || field === 'body') return <TextDiff before={old} after={young} />;
  return <FromTo before={old} after={young} />;
}

/** One changed field: its label, the old value and the new one. */
export function FieldChangeLine(props: LineProps) {
  const { field, tableName, metadata } = props;
  return (
    <View className="flex-row gap-3 py-1.5">
      <Text className="w-28 text-sm text-typography-500">
        {getFieldLabel(tableName, moneyPairOf(field, metadata)?.[0] ?? field)}
      </Text>
      <View className="min-w-0 flex-1">
        <ChangedValue {...props} />
      </View>
    </View>
  );
}

/** Whether a line about the field would mean something to people. */
const isShown = (tableName: string, field: string, metadata: AuditMetadataV2) => {
  const { diff, related } = metadata;
  if (!isShownField(tableName, field)) return false;
  const pair = moneyPairOf(field, metadata);
  // Amount and currency share one line.
  if (pair && field === pair[1] && diff?.[pair[0]]) return false;
  const { before, after } = diff?.[field] ?? {};
  if (!referencedTable(tableName, field)) return true;
  const isNamed = (id: unknown) => Boolean(related?.names?.[String(id)] ?? related?.memberNames?.[String(id)]);
  return isNamed(before) || isNamed(after);
};

type FieldsProps = { metadata: AuditMetadataV2; tableName: string; locale: string; exclude?: readonly string[] };

/** The changed fields of an update, one per line. */
export function GenericFields({ metadata, tableName, locale, exclude = [] }: FieldsProps) {
  const shown = Object.entries(metadata.diff ?? {}).filter(
    ([field]) => !exclude.includes(field) && isShown(tableName, field, metadata),
  );
  if (shown.length === 0) return null;
  return (
    <View className="ps-3">
      {shown.map(([field, change], index) => (
        <Fragment key={field}>
          {index > 0 && <View className="h-px bg-outline-200" />}
          <FieldChangeLine field={field} change={change} tableName={tableName} locale={locale} metadata={metadata} />
        </Fragment>
      ))}
    </View>
  );
}

type OtherProps = Omit<FieldsProps, 'exclude'> & { children: ReactNode; mentioned: readonly string[] };

/** A sentence, and below it the changed fields that it doesn't mention. */
export const WithOtherFields = ({ children, mentioned, ...fields }: OtherProps) => (
  <View className="gap-1">
    {children}
    <GenericFields {...fields} exclude={mentioned} />
  </View>
);
