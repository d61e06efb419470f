import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Icon } from '../Icon';
import { Text } from '../Text';

type Props = {
  isOpen: boolean;
  onToggle: () => void;
  /** The number of rows under the heading. */
  count: number;
  /** A copy that stays visible above the list; Tab only reaches the heading itself. */
  isPinned?: boolean;
  testID?: string;
  children: ReactNode;
};

/** The heading of a group of rows, which a press collapses. */
export function FoldingHeading({ isOpen, onToggle, count, isPinned, testID, children }: Props) {
  const { numberFormatter } = useLocale();
  return (
    <View role="heading" aria-level={2}>
      <Pressable
        role="button"
        aria-expanded={isOpen}
        tabIndex={isPinned ? -1 : undefined}
        hitSlop={{ top: 4, bottom: 4 }}
        onPress={onToggle}
        testID={testID}
        className="h-9 flex-row items-center gap-2 bg-background-100 px-edge web:hover:bg-background-200 web:focus-visible:-outline-offset-2"
      >
        <Icon as={isOpen ? ChevronDown : ChevronLeft} className="size-4 text-typography-600" />
        {children}
        <Text className="text-sm text-typography-600">{numberFormatter.format(count)}</Text>
      </Pressable>
    </View>
  );
}
