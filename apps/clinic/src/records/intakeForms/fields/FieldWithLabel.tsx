import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { FieldLabel } from '#/components/Field';

type Props = {
  label?: string;
  isRequired?: boolean;
  /** Clears the answer; absent while there is none. */
  onClear?: () => void;
  children: ReactNode;
};

/** A question with its choices below it. */
export const FieldWithLabel = ({ label, isRequired, onClear, children }: Props) => (
  <View className="gap-1">
    <View className="flex-row items-start gap-2">
      <View className="min-w-0 flex-1">{label ? <FieldLabel isRequired={isRequired}>{label}</FieldLabel> : null}</View>
      {onClear && (
        <Button
          size="xs"
          variant="link"
          action="secondary"
          // The touch area reaches upwards, since the options are right below.
          className="-mt-3 items-end px-0 pt-0 pb-0.5"
          aria-label={`مسح الإجابة: ${label}`}
          onPress={onClear}
        >
          <ButtonText>مسح الإجابة</ButtonText>
        </Button>
      )}
    </View>
    {children}
  </View>
);
