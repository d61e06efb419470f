/*
 * Shows a collapsible category with its title, a summary and its rows. Whether it is open comes
 * from the surrounding accordion, while `wasOpen` remembers locally that it has been open once.
 * From then on closing only hides the rows, which keeps their state and avoids mounting every
 * category at the start.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { type ReactNode, useId, useState } from 'react';
import { Pressable, View } from 'react-native';
import { useAccordionSection } from '#/components/Accordion';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = {
  /**
   * Names the section in the accordion and ends its testID.
   */
  value: string;
  title: string;
  summary: string;
  hasChosen: boolean;
  hasError: boolean;
  children: ReactNode;
};

/** A category of services. Its rows are mounted when it is first opened, and stay so, with what was typed in them. */
export function ServiceSection({ value, title, summary, hasChosen, hasError, children }: Props) {
  const { isOpen, toggle } = useAccordionSection(value, hasError);
  const [wasOpen, setWasOpen] = useState(isOpen);
  // Set during render, so React renders again before showing anything and the first opening has no
  // empty frame. The `!wasOpen` check keeps this from looping.
  if (isOpen && !wasOpen) setWasOpen(true);
  // Links the button's `aria-controls` to the `nativeID` of the panel, which exists even before
  // its rows do.
  const id = useId();
  return (
    <View className="border-outline-200 border-b">
      <Pressable
        role="button"
        aria-expanded={isOpen}
        {...{ 'aria-controls': id }}
        testID={`services-${value}`}
        onPress={toggle}
        className="min-h-11 flex-row items-center gap-3 rounded-md py-2 active:bg-background-200 web:hover:bg-background-100"
      >
        <Text className="min-w-0 flex-1 font-semibold text-sm">{title}</Text>
        <Text className={mergeClasses('text-sm', hasChosen ? 'text-primary-700' : 'text-typography-600')}>
          {summary}
        </Text>
        <Icon as={isOpen ? ChevronUp : ChevronDown} className="size-5 text-typography-600" />
      </Pressable>
      <View nativeID={id} className={isOpen ? 'pb-2' : 'hidden'}>
        {wasOpen && children}
      </View>
    </View>
  );
}
