/*
 * Puts a heading above a radio group and uses the title for both, so the group's accessible label
 * matches the visible text. The choice is controlled: `value` and `onChange` go to the group
 * unchanged.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { RadioGroup } from '../RadioGroup';
import { PreferenceHeading, type PreferenceOption } from './PreferenceHeading';

type Props<Value extends string> = {
  title: string;
  description?: ReactNode;
  value: Value;
  options: readonly PreferenceOption<Value>[];
  onChange: (value: Value) => void;
  /**
   * Copied onto each option, so the choices are disabled together, never one by one.
   */
  isDisabled?: boolean;
  testID?: string;
};

/** A preference whose choices are described by text. */
export const PreferenceChoice = <Value extends string>({
  title,
  description,
  options,
  isDisabled = false,
  testID = 'pref',
  ...group
}: Props<Value>) => (
  <View className="gap-2">
    <PreferenceHeading title={title} description={description} />
    <RadioGroup
      {...group}
      label={title}
      options={options.map((option) => ({ ...option, isDisabled }))}
      testID={testID}
      className="gap-1"
    />
  </View>
);
