/*
 * Lets the user pick an update channel from two, or clear the choice. The stored channel has a
 * full form, whereas the list works with base names, so values are converted in both directions.
 */
import { useValue } from '@legendapp/state/react';
import { Field } from '#/components/Field';
import { Select } from '#/components/pickers/Select';
import { channel$, toChannelBase, toFullChannel } from '#/library/installOrUpdate/channel';

const LABEL = 'قناة التحديثات';
/**
 * The keys have to equal the base names that `toChannelBase` returns, or the current channel would
 * not appear as selected.
 */
const CHANNELS = [
  { key: 'production', textValue: 'production - للجميع' },
  { key: 'beta', textValue: 'beta - للتجربة قبل الجميع' },
] as const;

/** Chooses the update channel, which decides which versions this device gets. */
export function UpdateChannelField() {
  const base = toChannelBase(useValue(channel$));
  // Clearing the field arrives here as an empty string. If there is no base name for the key, that
  // empty result is stored in place of a full channel name.
  const choose = (key: string) => {
    const chosen = toChannelBase(key);
    channel$.set(chosen && toFullChannel(chosen));
  };
  return (
    <Field label={LABEL} helper="قد يُعاد تشغيل التطبيق عند اختيار قناة أخرى.">
      {() => (
        <Select
          label={LABEL}
          testID="update-channel"
          placeholder="لم تُختر قناة"
          items={CHANNELS}
          selectedKey={CHANNELS.find(({ key }) => key === base)}
          onSelectionChange={(item) => choose(item?.key ?? '')}
        />
      )}
    </Field>
  );
}
