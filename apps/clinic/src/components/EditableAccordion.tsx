import ChevronUp from 'lucide-react-native/icons/chevron-up';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Eye from 'lucide-react-native/icons/eye';
import Pencil from 'lucide-react-native/icons/pencil';
import { type ReactNode, useId } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Accordion, useAccordionSection } from './Accordion';
import { Button, ButtonIcon } from './Button';
import { Icon, type IconComponent } from './Icon';
import { quickActionPillTriggerClassName } from './pills/pillLook';
import { Text } from './Text';
import { useIsMobile } from './viewport';

const summarySizes = { xs: 'text-xs', sm: 'text-sm', md: 'text-base', lg: 'text-lg' };

type EditableSection = {
  value: string;
  icon?: IconComponent;
  iconClassName?: string;
  title: string;
  titleClassName?: string;
  /** What the section holds, in a few words. */
  summary?: string;
  summaryTextSize?: keyof typeof summarySizes;
  summaryTextClassName?: string;
  /** Something in the section is wrong: it opens by itself, so that it is seen. */
  hasError: boolean;
  /** The accessible label of its button, where "تعديل" and the title don't say enough. */
  editLabel?: string;
  /** The content begins at the section's edge, not below its title. */
  isWide?: boolean;
  content: ReactNode;
};

type Props = {
  sections: readonly EditableSection[];
  defaultExpandedValues?: readonly string[];
  /** The sections can be looked at, but not changed. */
  readOnly?: boolean;
  className?: string;
};

/** Rows that each open into the fields that edit them. They reach from edge to edge. */
export const EditableAccordion = ({ sections, defaultExpandedValues, readOnly = false, className }: Props) => (
  <Accordion initiallyOpened={defaultExpandedValues} className={className}>
    {sections.map((section, index) => (
      <EditableRow key={section.value} {...section} readOnly={readOnly} isOdd={index % 2 === 1} />
    ))}
  </Accordion>
);

type RowProps = EditableSection & { readOnly: boolean; isOdd: boolean };

function EditableRow({
  value,
  icon,
  iconClassName,
  title,
  titleClassName,
  summary,
  summaryTextSize = 'md',
  summaryTextClassName,
  hasError,
  editLabel = `تعديل ${title}`,
  isWide = false,
  content,
  readOnly,
  isOdd,
}: RowProps) {
  const { isOpen, toggle } = useAccordionSection(value, hasError);
  const id = useId();
  const isMobile = useIsMobile();
  return (
    <View className={mergeClasses(isOdd && 'bg-background-50')}>
      <View className="min-h-11 flex-row items-center gap-3 pe-4">
        {/* Hidden from keyboards and screen readers: the button beside it does the same. */}
        <Pressable
          accessible={false}
          tabIndex={-1}
          onPress={toggle}
          className="min-h-11 min-w-0 flex-1 flex-row items-center gap-4 py-1.5 ps-4"
        >
          {icon && <Icon as={icon} className={mergeClasses('size-5 text-typography-600', iconClassName)} />}
          <View className="min-w-0 flex-1 flex-row flex-wrap items-center gap-x-4">
            <Text className={mergeClasses('min-w-20 font-medium', titleClassName)}>{title}</Text>
            {/* The summary wraps below the title where it would be a column of single words. */}
            <View className="min-w-36 flex-1 flex-row items-center gap-1.5">
              {hasError && <Icon as={CircleAlert} className="size-4 text-error-600" />}
              <Text
                className={mergeClasses(
                  'shrink text-typography-700',
                  summarySizes[summaryTextSize],
                  summaryTextClassName,
                  hasError && 'text-error-600',
                )}
              >
                {summary}
              </Text>
            </View>
          </View>
        </Pressable>
        <Button
          size="xs"
          variant="outline"
          aria-label={readOnly ? `عرض ${title}` : editLabel}
          aria-expanded={isOpen}
          {...{ 'aria-controls': id }}
          onPress={toggle}
          testID={`editable-accordion-toggle-${value}`}
          className={mergeClasses('w-8 border-outline-200 px-0', quickActionPillTriggerClassName(isOpen))}
        >
          <View className={mergeClasses(!isOpen && !readOnly && 'rtl:-scale-x-100')}>
            <ButtonIcon
              as={isOpen ? ChevronUp : readOnly ? Eye : Pencil}
              className={isOpen ? 'text-primary-800' : 'text-typography-600'}
            />
          </View>
        </Button>
      </View>
      <View
        nativeID={id}
        className={isOpen ? mergeClasses('pe-4 pb-6', isMobile || isWide ? 'ps-4' : 'ps-28') : 'hidden'}
      >
        {isOpen && content}
      </View>
    </View>
  );
}
