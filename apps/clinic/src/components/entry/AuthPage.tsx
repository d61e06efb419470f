/*
 * Draws the common layout of a sign-in step: back button, heading, optional explanation and
 * contact, then the step's own fields. Mounting it also sets entryShown$, which tells the startup
 * code that an entry screen is up.
 */
import { useIsFocused, useRouter } from 'expo-router';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { useDocumentTitle } from '#/device/documentTitle';
import { entryShown$ } from '#/library/startup/whenLineIsFree';
import { IconButton } from '../IconButton';
import { PhoneNumber } from '../phone/PhoneNumber';
import { SensitiveText } from '../sensitive/SensitiveText';
import { Text } from '../Text';

type PageProps = {
  title: string;
  text?: string;
  /** The address or number that a code went to. */
  contact?: string;
  /**
   * Without it, the button goes back in the history, or to '/auth' if there is none, as after
   * opening a link directly.
   */
  onBack?: () => void;
  children?: ReactNode;
};

/** One step of signing in or up. The back button is at the same place in every step. */
export function AuthPage({ title, text, contact, onBack, children }: PageProps) {
  const router = useRouter();
  // A screen can stay mounted beneath the next one in a stack, so it passes a title only while it
  // has the focus.
  useDocumentTitle(useIsFocused() ? title : null);
  useEffect(() => entryShown$.set(true), []);
  return (
    <View className="mb-auto w-full max-w-[440px] md:pt-24">
      <IconButton
        icon={ChevronRight}
        label="رجوع"
        className="-ms-3 mb-2 self-start"
        onPress={onBack ?? (() => (router.canGoBack() ? router.back() : router.replace('/auth')))}
      />
      <Text role="heading" aria-level={1} className="font-semibold text-2xl">
        {title}
      </Text>
      {text && <Text className="mt-1 text-typography-600">{text}</Text>}
      {contact && <ContactText className="mt-1 font-medium" value={contact} />}
      <View className="mt-6">{children}</View>
    </View>
  );
}

/**
 * An '@' marks an email address; any other value is drawn as a phone number.
 */
const ContactText = ({ value, className }: { value: string; className: string }) =>
  value.includes('@') ? (
    <SensitiveText className={className}>{value}</SensitiveText>
  ) : (
    <PhoneNumber className={className} value={value} />
  );
