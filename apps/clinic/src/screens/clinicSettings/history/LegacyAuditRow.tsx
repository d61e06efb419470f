/*
 * Draws one entry of the older format as a badge, a table name and, if known, the member who made
 * the change. `formatMetadataChanges` turns the metadata into formatted pairs, which are filtered
 * here before anything else is decided. What remains determines whether the row can be pressed at
 * all, and is drawn by `Change` and `Value` once it is expanded.
 */
import type { AuditLogRow } from '@quorvelane/domain/auditEntries';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { Pressable, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { useKeptState } from '#/components/lists/useKeptState';
import { OutlineBadge } from '#/components/OutlineBadge';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { formatMetadataChanges, getOperationColor, getOperationLabel, type MetadataChange } from './labels/auditRows';
import { EMPTY_VALUE } from './labels/formatFieldValue';
import { isShownField, referencedTable } from './labels/getFieldLabel';
import { LegacyActorByline } from './sentences/LegacyActorByline';

type Props = { row: AuditLogRow; actorName?: string | null };

/**
 * Needs a key for each colour that `getOperationColor` can return.
 */
const GROUNDS = { success: 'bg-success-100', info: 'bg-info-100', error: 'bg-error-100' };

/** An entry of the older format, which has no list of changed columns: it expands to the values before and after. */
export function LegacyAuditRow({ row: { id, table_name, operation, metadata }, actorName }: Props) {
  const { locale } = useLocale();
  const toothNumbering = useToothNumberingSystem();
  // Kept under the entry's id, so that entries don't share their expanded state.
  const [isExpanded, setIsExpanded] = useKeptState(`history:${id}:expanded`, false);
  // A column is dropped if both of its sides are empty, but kept if one has a value: `notes` going
  // from absent to null disappears, while a name that was removed still shows.
  const changes = formatMetadataChanges(table_name, metadata, locale, { toothNumbering }).filter(
    ({ field, before, after }) =>
      isShownField(table_name, field) &&
      // The older format has no names for ids.
      !referencedTable(table_name, field) &&
      (before !== EMPTY_VALUE || after !== EMPTY_VALUE),
  );
  const color = getOperationColor(operation);
  // Decided after filtering: an entry with null metadata, or with hidden columns only, gets no
  // button role, no chevron and no press handling.
  const canExpand = changes.length > 0;
  return (
    <Pressable
      role={canExpand ? 'button' : undefined}
      aria-expanded={canExpand ? isExpanded : undefined}
      disabled={!canExpand}
      onPress={() => setIsExpanded(!isExpanded)}
      className="gap-1"
    >
      <View className="flex-row items-center gap-2">
        <OutlineBadge tone={color} className={GROUNDS[color]}>
          {getOperationLabel(operation)}
        </OutlineBadge>
        <Text className="shrink text-base">{getTableNameLabel(table_name)}</Text>
        {canExpand && <Icon as={isExpanded ? ChevronUp : ChevronDown} className="size-4 text-typography-500" />}
      </View>
      {actorName ? <LegacyActorByline actorName={actorName} /> : null}
      {isExpanded && canExpand && (
        <View className="gap-2 rounded-lg bg-background-100 px-3 py-2">
          {changes.map((change) => (
            <Change key={change.field} {...change} />
          ))}
        </View>
      )}
    </Pressable>
  );
}

/**
 * A changed column shows both sides. For an unchanged one the two texts come from equal values, so
 * one is enough; `before` is used only if `after` is an empty string.
 */
const Change = ({ label, before, after, changed }: MetadataChange) => (
  <View className="gap-0.5">
    <Text className="font-semibold text-sm">{label}</Text>
    {changed ? (
      <View className="flex-row gap-3">
        <Value name="من:">{before}</Value>
        <Value name="إلى:">{after}</Value>
      </View>
    ) : (
      <SensitiveText className="text-sm">{after || before}</SensitiveText>
    )}
  </View>
);

/**
 * The recorded value goes through `SensitiveText`, while the caption beside it is plain `Text`.
 */
const Value = ({ name, children }: { name: string; children: string }) => (
  <View className="min-w-0 flex-1 flex-row flex-wrap gap-x-1">
    <Text className="text-sm text-typography-500">{name}</Text>
    <SensitiveText className="min-w-0 shrink text-sm">{children}</SensitiveText>
  </View>
);
