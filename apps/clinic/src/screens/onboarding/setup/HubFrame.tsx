/*
 * Lays out the hub at the end of onboarding: a menu with the sign-out on top, a scrolling middle
 * with a check mark, the title, a question and the caller's content, and a fixed area below. It
 * holds no state; whatever it shows comes from its props.
 */
import Check from 'lucide-react-native/icons/check';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import type { ReaderGender } from '#/library/user/gendered';
import { hubQuestion } from '../onboardingCopy';
import { OnboardingCard } from '../shell/OnboardingCard';
import { OnboardingMoreMenu } from '../shell/OnboardingMoreMenu';

type Props = {
  title: string;
  /**
   * Picks the wording of the question under the title, and is handed on to the menu.
   */
  gender: ReaderGender;
  onSignOut: () => unknown;
  children: ReactNode;
  /**
   * Stands outside the scrolling part, so it stays in view however long the content is.
   */
  footer?: ReactNode;
  /**
   * Shown above the footer as an alert. Null, undefined and an empty text show none, and without a
   * footer either the whole lower area is left out.
   */
  error?: string | null;
};

/** The last of the first steps: the clinic is ready, and here are the ways into it. */
export function HubFrame({ title, gender, onSignOut, children, footer, error }: Props) {
  return (
    <OnboardingCard testID="onboarding-hub">
      <View className="items-end px-4 pt-3">
        <OnboardingMoreMenu onSignOut={onSignOut} gender={gender} />
      </View>
      <ScrollView className="flex-1" contentContainerClassName="grow gap-6 px-4 pt-4 pb-6">
        <View className="items-center gap-1">
          <View className="mb-3 size-16 items-center justify-center rounded-full bg-success-100">
            <Icon as={Check} className="size-8 text-success-700" />
          </View>
          <Text role="heading" aria-level={1} className="text-center font-bold text-2xl">
            {title}
          </Text>
          <Text className="text-center text-typography-500">{hubQuestion(gender)}</Text>
        </View>
        {children}
      </ScrollView>
      {(error || footer) && (
        <View className="gap-2 px-4 pt-2 pb-4">
          {error ? (
            <Text role="alert" testID="onboarding-hub-error" className="text-center text-error-600 text-sm">
              {error}
            </Text>
          ) : null}
          {footer}
        </View>
      )}
    </OnboardingCard>
  );
}
