import * as Primitive from '@rn-primitives/switch';
import { mergeClasses } from '../utils/mergeClasses';

type Props = {
  label: string;
  isOn: boolean;
  isDisabled?: boolean;
  onChange: (isOn: boolean) => void;
  testID?: string;
};

/** On or off, in force at once. */
export const Switch = ({ label, isOn, isDisabled, onChange, testID }: Props) => (
  <Primitive.Root
    checked={isOn}
    onCheckedChange={onChange}
    disabled={isDisabled}
    aria-label={label}
    testID={testID}
    hitSlop={10}
    className={mergeClasses(
      'h-6 w-11 shrink-0 flex-row items-center rounded-full p-0.5',
      isOn ? 'justify-end bg-primary-600' : 'justify-start bg-outline-400',
      isDisabled && 'opacity-40',
    )}
  >
    <Primitive.Thumb className="size-5 rounded-full bg-background-0 shadow-sm" />
  </Primitive.Root>
);
