/*
 * Lets the user pick the source of new versions from a fixed list and stores the key directly. The
 * field is limited to the `android-standalone` variant and renders nothing elsewhere.
 */
import { useValue } from '@legendapp/state/react';
import { Field } from '#/components/Field';
import { Select } from '#/components/pickers/Select';
import { identity } from '#/device/identity';
import { updateSource$ } from '#/library/installOrUpdate/updateSource';

const LABEL = 'مصدر التحديثات';
const SOURCES = [
  { key: 'auto', textValue: 'auto - من حيث ثُبّت التطبيق' },
  { key: 'play', textValue: 'play - متجر Google Play' },
  { key: 'apk', textValue: 'apk - ملفّ من خادمنا' },
] as const;

/** Chooses where new versions come from. Only an application that wasn't installed from a store has this choice. */
export function UpdateSourceField() {
  const source = useValue(updateSource$);
  // Looking the key up narrows the string to one of the three known keys without a cast. An empty
  // or unknown key finds nothing, and the stored source stays as it is.
  const choose = (key: string) => {
    const chosen = SOURCES.find((offered) => offered.key === key);
    if (chosen) updateSource$.set(chosen.key);
  };
  // Stands below `useValue`, so that the hook runs on each render regardless of the variant.
  if (identity.variant !== 'android-standalone') return null;
  return (
    <Field label={LABEL}>
      {() => (
        <Select
          label={LABEL}
          testID="update-source"
          clearable={false}
          items={SOURCES}
          selectedKey={SOURCES.find(({ key }) => key === source)}
          onSelectionChange={(item) => choose(item?.key ?? '')}
        />
      )}
    </Field>
  );
}
