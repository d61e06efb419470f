/*
 * Lets a member choose how often backups are made, where they go and which are kept, and saves
 * each choice by itself. Choice saves as soon as another item is picked, while SavedNumber holds
 * what is typed until the field is left or removed. Without an interval only the first choice is
 * shown. Policy, count and days travel together in one retention object, so a change to one of
 * them has to carry the other two along.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Select } from '#/components/pickers/Select';
import { PreferenceHeading } from '#/components/preferences/PreferenceHeading';
import { SettingsCard } from '#/components/SettingsCard';
import { Text } from '#/components/Text';
import { NumberInput } from './NumberInput';
import { DESTINATION_LABELS, INTERVAL_LABELS, RETENTION_LABELS } from './scheduleLabels';
import type { BackupSchedule, BackupSettings } from './useBackupSettings';

/**
 * The settings hold null for no schedule, but an item of the picker needs a string as its key.
 * This key is turned back into null before it is saved.
 */
const OFF = 'off';

/**
 * The changes hold only the fields chosen here. Sending the others too would overwrite what a
 * colleague has changed since the page was loaded.
 */
type Props = { settings: BackupSettings; isDisabled: boolean; save: (changes: Partial<BackupSchedule>) => void };

/** The schedule of automatic backups: how often, where to, and which are kept. */
export function ScheduleCard({ settings, isDisabled, save }: Props) {
  const { interval, destination, retention, drive } = settings;
  // A number is also saved when its field goes because another policy was chosen, which must stay chosen.
  const latest = useRef(retention);
  // Written at every render, so that a SavedNumber which is just being removed reads the newest
  // retention. Example: 20 is typed over a count of 10 and the policy becomes time_period before
  // any blur. The field goes, and its cleanup saves time_period with count 20. The retention of
  // its own last render would bring the policy back to count.
  latest.current = retention;
  return (
    <SettingsCard>
      <View className="gap-2">
        <PreferenceHeading title="النسخ التلقائي" />
        <Choice
          label="التكرار"
          labels={{ ...INTERVAL_LABELS, [OFF]: 'متوقّف' }}
          value={interval ?? OFF}
          onChange={(chosen) => save({ interval: chosen === OFF ? null : chosen })}
          isDisabled={isDisabled}
          testID="backup-interval"
        />
        {interval && (
          <>
            {(drive || destination === 'google_drive') && (
              <Choice
                label="مكان الحفظ"
                labels={DESTINATION_LABELS}
                value={destination}
                onChange={(chosen) => save({ destination: chosen })}
                isDisabled={isDisabled}
                testID="backup-destination"
              />
            )}
            <Choice
              label="الاحتفاظ بالنسخ"
              labels={RETENTION_LABELS}
              value={retention.policy}
              onChange={(policy) => save({ retention: { ...retention, policy } })}
              isDisabled={isDisabled}
              testID="backup-retention"
            />
            {retention.policy === 'count' && (
              <SavedNumber
                label="عدد النسخ"
                saved={retention.count}
                onSave={(count) => save({ retention: { ...latest.current, count } })}
                isDisabled={isDisabled}
                testID="backup-count"
              />
            )}
            {retention.policy === 'time_period' && (
              <SavedNumber
                label="عدد الأيام"
                saved={retention.days}
                onSave={(days) => save({ retention: { ...latest.current, days } })}
                isDisabled={isDisabled}
                testID="backup-days"
              />
            )}
          </>
        )}
      </View>
    </SettingsCard>
  );
}

type ChoiceProps<Value extends string> = {
  label: string;
  labels: Readonly<Record<Value, string>>;
  value: Value;
  onChange: (value: Value) => void;
  isDisabled: boolean;
  testID: string;
};

/**
 * The items are the keys of labels in the order they are written, which is also why the cast of
 * the chosen key to Value holds. Picking the current item again, or none, calls nothing and so
 * sends no request.
 */
const Choice = <Value extends string>({ label, labels, value, onChange, isDisabled, testID }: ChoiceProps<Value>) => (
  <View className="flex-row items-center justify-between gap-3">
    <Text className="shrink text-sm">{label}</Text>
    <Select
      label={label}
      items={Object.entries<string>(labels).map(([key, textValue]) => ({ key, textValue }))}
      selectedKey={{ key: value, textValue: labels[value] }}
      onSelectionChange={(item) => item?.key && item.key !== value && onChange(item.key as Value)}
      disabled={isDisabled}
      testID={testID}
      renderTrigger={({ disabled, ...trigger }) => (
        <Button
          {...trigger}
          variant="outline"
          action="primary"
          size="sm"
          isDisabled={disabled}
          aria-label={`${label}: ${labels[value]}`}
          testID={testID}
          className="border-outline-400"
        >
          <ButtonText>{labels[value]}</ButtonText>
          <ButtonIcon as={ChevronDown} />
        </Button>
      )}
    />
  </View>
);

type SavedNumberProps = {
  label: string;
  saved: number;
  onSave: (value: number) => void;
  isDisabled: boolean;
  testID: string;
};

/** A number that is saved when people leave it, and never while it is empty: an empty field would mean "keep none". */
function SavedNumber({ label, saved, onSave, isDisabled, testID }: SavedNumberProps) {
  // Undefined while nothing has been typed since the last blur: the saved number is shown then. 0
  // means that the field was emptied.
  const [draft, setDraft] = useState<number>();
  const keep = () => {
    // Undefined and 0 are both falsy, so neither is saved, nor is a number equal to the saved one.
    // With 10 saved, typing 20 saves 20, while clearing the field saves nothing.
    if (draft && draft !== saved) onSave(draft);
  };
  // Dropping the draft makes the field follow the saved number again, and leaves nothing to save a
  // second time when the field is removed after a blur.
  const finish = () => {
    keep();
    setDraft(undefined);
  };
  // Leaving the page by its back button causes no blur.
  const leave = useEffectEvent(keep);
  // The empty list keeps this cleanup from running after each keystroke, which would save
  // half-typed numbers. The effect event lets it see the draft of the last render instead of the
  // first.
  useEffect(() => () => leave(), []);
  return (
    <NumberInput
      label={label}
      value={draft ?? saved}
      onChangeValue={setDraft}
      disabled={isDisabled}
      onDone={finish}
      testID={testID}
    />
  );
}
