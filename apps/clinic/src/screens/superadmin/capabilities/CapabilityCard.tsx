/*
 * Shows one capability with its level, its reach among active devices and a line for each release.
 * Two pieces of local state decide what else is mounted: the list of devices that lack it, and the
 * form that changes its level. The capability comes in through props and is not copied into state,
 * so a new level appears once the parent passes new data.
 */
import type { CapabilityEntry, CapabilityList } from '@quorvelane/superadmin-db/answers';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { useState } from 'react';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { RowNameContext } from '#/components/rowName';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { CapabilityLevelFormLayer } from './CapabilityLevelFormLayer';
import { describeRelease, LEVEL_ACTION, LEVEL_LABELS, PRE_REGISTRY_LABEL } from './capabilityTexts';
import { LaggingList } from './LaggingList';

type Props = {
  capability: CapabilityEntry;
  /**
   * The total against which the lacking devices are shown, as in "7 of 50".
   */
  activeInstalls: number;
  /**
   * Counts that belong to no single capability: the list passes the same ones to every card. Their
   * line is left out when `sessions` is 0.
   */
  preRegistry: CapabilityList['preRegistry'];
  /**
   * Without it the change button isn't rendered, so `opening` stays 0 and the form is never
   * mounted.
   */
  canUpdate: boolean;
};

/** A capability: how many devices lack it, which update has it, and how urgently that is recommended. */
export function CapabilityCard({ capability, activeInstalls, preRegistry, canUpdate }: Props) {
  // `level` is the one in force. `defaultLevel` is shown beside it only while an override is set.
  const { token, level, isOverridden, defaultLevel, lacking, releases } = capability;
  const { sayNumber } = useNumberFormat();
  // `LaggingList` is mounted only while this is true, so its query hook doesn't run for cards that
  // nobody has expanded.
  const [isListShown, setIsListShown] = useState(false);
  // `opening` is the form's key, so that it starts anew each time.
  const [form, setForm] = useState({ isOpen: false, opening: 0 });
  // Adds up the counts of all variants: 3 on one and 4 on another give 7. The initial 0 keeps an
  // empty `byVariant` from making `reduce` throw.
  const lackingInstalls = Object.values(lacking.byVariant).reduce((sum, count) => sum + count, 0);
  // The form is first mounted when `opening` goes from 0 to 1. Closing changes only `isOpen`, so
  // the layer stays mounted and is told that it is closed. The next press makes `opening` 2, and
  // the new key discards the old form with its typed reason and error; the new one starts from the
  // level then in force.
  return (
    <View testID={`capability-${token}`} className="gap-3 px-4 py-4">
      <View className="gap-1">
        <View className="flex-row flex-wrap items-center gap-x-3 gap-y-1">
          <Text role="heading" className="shrink font-medium">
            {token}
          </Text>
          <Badge tone={LEVEL_ACTION[level]} testID={`capability-level-of-${token}`}>
            {LEVEL_LABELS[level]}
          </Badge>
          {isOverridden && (
            <Text className="text-typography-500 text-xs">{`الافتراضي: ${LEVEL_LABELS[defaultLevel]}`}</Text>
          )}
        </View>
        <Text className="text-sm text-typography-700">
          {`الأجهزة التي لا تدعمها: ${sayNumber(lackingInstalls)} من ${sayNumber(activeInstalls)}`}
        </Text>
      </View>
      <View className="gap-1">
        {releases.map((release) => (
          <Text
            key={release.variant}
            testID={`capability-variant-${token}-${release.variant}`}
            className={release.unfixable > 0 ? 'text-error-600 text-xs' : 'text-typography-500 text-xs'}
          >
            {describeRelease(release, capability, sayNumber)}
          </Text>
        ))}
        {preRegistry.sessions > 0 && (
          <Text className="text-typography-500 text-xs">
            {`${PRE_REGISTRY_LABEL} — الأجهزة: ${sayNumber(preRegistry.sessions)} · المستخدمون: ${sayNumber(preRegistry.users)} · العيادات: ${sayNumber(preRegistry.organizations)}`}
          </Text>
        )}
      </View>
      <View className="flex-row flex-wrap gap-2">
        <RowNameContext value={token}>
          <Button
            variant="outline"
            action="secondary"
            size="sm"
            aria-expanded={isListShown}
            onPress={() => setIsListShown(!isListShown)}
            testID={`capability-lagging-${token}`}
          >
            <ButtonText>{isListShown ? 'إخفاء الأجهزة' : 'عرض الأجهزة التي لا تدعمها'}</ButtonText>
            <ButtonIcon as={isListShown ? ChevronUp : ChevronDown} />
          </Button>
          {canUpdate && (
            <Button
              variant="outline"
              size="sm"
              onPress={() => setForm(({ opening }) => ({ isOpen: true, opening: opening + 1 }))}
              testID={`capability-change-${token}`}
            >
              <ButtonText>تغيير المستوى</ButtonText>
            </Button>
          )}
        </RowNameContext>
      </View>
      {isListShown && <LaggingList token={token} />}
      {form.opening > 0 && (
        <CapabilityLevelFormLayer
          key={form.opening}
          capability={capability}
          isOpen={form.isOpen}
          onClose={() => setForm((last) => ({ ...last, isOpen: false }))}
        />
      )}
    </View>
  );
}
