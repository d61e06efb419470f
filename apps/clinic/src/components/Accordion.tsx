import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { createContext, type ReactNode, useContext, useEffect, useId, useMemo, useState } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon, type IconComponent } from './Icon';
import { Text } from './Text';

type State = { opened: readonly string[]; toggle: (value: string) => void; open: (value: string) => void };
const AccordionContext = createContext<State>({ opened: [], toggle: () => {}, open: () => {} });

type Props = {
  /** At most one section is open: opening another closes it. */
  isSingle?: boolean;
  initiallyOpened?: readonly string[];
  className?: string;
  children: ReactNode;
};

/**
 * Sections that people open and close.
 *
 *     <Accordion isSingle initiallyOpened={['payables']}>
 *       <AccordionSection value="payables" title="المعالجات">…</AccordionSection>
 *     </Accordion>
 */
export function Accordion({ isSingle = false, initiallyOpened = [], className, children }: Props) {
  const [opened, setOpened] = useState(initiallyOpened);
  const state = useMemo<State>(() => {
    const add = (all: readonly string[], value: string) => (isSingle ? [value] : [...all, value]);
    return {
      opened,
      open: (value) => setOpened((all) => (all.includes(value) ? all : add(all, value))),
      toggle: (value) =>
        setOpened((all) => (all.includes(value) ? all.filter((other) => other !== value) : add(all, value))),
    };
  }, [opened, isSingle]);
  return (
    <AccordionContext.Provider value={state}>
      <View className={className}>{children}</View>
    </AccordionContext.Provider>
  );
}

type SectionProps = {
  value: string;
  title: string;
  /** What the closed section holds, in a few words. */
  summary?: ReactNode;
  icon?: IconComponent;
  /** Something in the section is wrong: it opens by itself, so that it is seen. */
  hasError?: boolean;
  /** Controls at the header's end, which don't toggle the section. */
  actions?: ReactNode;
  /** Opened, it takes all the height that is left, and its content scrolls by itself. */
  isFilling?: boolean;
  className?: string;
  testID?: string;
  children: ReactNode;
};

/** Whether a section of the accordion around it is open, and what opens or closes it. */
export const useAccordionSection = (value: string, hasError: boolean) => {
  const { opened, toggle, open } = useContext(AccordionContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a section that is closed in spite of its error stays closed
  useEffect(() => {
    if (hasError) open(value);
  }, [hasError, value]);
  return { isOpen: opened.includes(value), toggle: () => toggle(value) };
};

/** A closed section stays mounted, so that its fields keep what was typed. */
export function AccordionSection({
  value,
  title,
  summary,
  icon,
  hasError = false,
  actions,
  isFilling = false,
  className,
  testID,
  children,
}: SectionProps) {
  const { isOpen, toggle } = useAccordionSection(value, hasError);
  const id = useId();
  return (
    <View
      className={mergeClasses(
        'border-outline-200 border-b',
        isFilling && (isOpen ? 'min-h-0 flex-1' : 'shrink-0'),
        className,
      )}
    >
      <View className="shrink-0 flex-row items-center gap-2 pe-2">
        <Pressable
          role="button"
          aria-expanded={isOpen}
          {...{ 'aria-controls': id }}
          testID={testID}
          onPress={toggle}
          className="min-h-12 flex-1 flex-row items-center gap-3 px-4 py-2 active:bg-background-200 web:hover:bg-background-100 web:focus-visible:-outline-offset-2"
        >
          {icon && <Icon as={icon} className="size-5 text-typography-600" />}
          <View className={mergeClasses('min-w-0 flex-1', isFilling && 'flex-row items-center gap-2')}>
            <Text className="font-semibold text-sm">{title}</Text>
            {summary ? (
              <Text className={mergeClasses('text-xs', hasError ? 'text-error-600' : 'text-typography-500')}>
                {summary}
              </Text>
            ) : null}
          </View>
          <Icon as={isOpen ? ChevronUp : ChevronDown} className="size-5 text-typography-600" />
        </Pressable>
        {actions}
      </View>
      <View nativeID={id} className={isOpen ? (isFilling ? 'min-h-0 flex-1' : 'px-4 pt-1 pb-4') : 'hidden'}>
        {children}
      </View>
    </View>
  );
}
