/*
 * Asks whether the typed domain is blocked and shows the answer or the failure below the field.
 * The mutation keeps its outcome together with the domain it was called with, `variables`, and the
 * outcome is shown only while the field still holds that domain.
 */
import Search from 'lucide-react-native/icons/search';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { errorMessage } from '#/components/forms/errorMessage';
import { Text } from '#/components/Text';
import { TextBox } from '#/components/TextBox';
import { useNumberFormat } from '#/components/useNumberFormat';
import { useCheckDomain } from './gateData';
import { describeCheck, SAMPLE_DOMAIN } from './gateTexts';

const LABEL = 'فحص نطاق';

/** Checks whether a domain is blocked. */
export function DomainChecker() {
  const [text, setText] = useState('');
  const { mutate, data, error, isPending, variables } = useCheckDomain();
  const { formatNumber } = useNumberFormat();
  // The trimmed text is both what is sent and what is compared with `variables`, so adding a space
  // after the domain does not hide its result.
  const domain = text.trim();
  const check = () => {
    // The button is disabled for an empty field, but the keyboard's submit key calls this function
    // directly and needs its own check.
    if (domain) mutate(domain);
  };
  // An answer goes before an error. Before the first check there is neither, so the value is falsy
  // and no result is drawn.
  const result = data ? describeCheck(data, formatNumber) : error && errorMessage(error, 'تعذّر الفحص');
  return (
    <View className="gap-2 px-4 py-4">
      <Text className="font-semibold text-sm">{LABEL}</Text>
      <View className="max-w-lg flex-row items-center gap-2">
        <View className="min-w-0 flex-1">
          <TextBox
            value={text}
            onChangeText={setText}
            onSubmitEditing={check}
            placeholder={SAMPLE_DOMAIN}
            aria-label={LABEL}
            isLeftToRight
            autoCapitalize="none"
            autoCorrect={false}
            keyboardType="email-address"
            testID="check-domain-input"
          />
        </View>
        <Button
          variant="outline"
          isDisabled={!domain || isPending}
          isLoading={isPending}
          onPress={check}
          testID="check-domain-submit"
        >
          <ButtonIcon as={Search} />
          <ButtonText>فحص</ButtonText>
        </Button>
      </View>
      {/* Hidden once another domain is typed, to which it would seem to refer. */}
      {result && variables === domain && (
        <Text testID="check-domain-result" role="status" className={error ? 'text-error-600 text-sm' : 'text-sm'}>
          {result}
        </Text>
      )}
    </View>
  );
}
