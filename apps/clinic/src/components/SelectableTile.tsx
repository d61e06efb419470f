import Check from 'lucide-react-native/icons/check';
import { createContext, type ReactNode, useContext, useId } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon, type IconComponent } from './Icon';
import { radioKeys } from './radioKeys';
import { Text } from './Text';

const HasChoiceContext = createContext(false);

type GroupProps = {
  /** What is chosen here, for screen readers. */
  label: string;
  hasChoice: boolean;
  testID?: string;
  className?: string;
  children: ReactNode;
};

/** Wraps the tiles of one choice: Tab reaches the chosen one, and the arrows move between them. */
export const SelectableTileGroup = ({ label, hasChoice, testID, className, children }: GroupProps) => (
  <View
    role="radiogroup"
    aria-label={label}
    testID={testID}
    className={mergeClasses('gap-3', className)}
    {...radioKeys()}
  >
    <HasChoiceContext.Provider value={hasChoice}>{children}</HasChoiceContext.Provider>
  </View>
);

type Props = {
  title: string;
  description?: string;
  /** Why it can't be chosen; takes the place of the description then. */
  reason?: string;
  isSelected: boolean;
  isDisabled?: boolean;
  onSelect: () => void;
  onBlur?: () => void;
  icon?: IconComponent;
  testID?: string;
  /** What belongs to the choice. Presses in there never choose the tile. */
  children?: ReactNode;
};

/** One of a few choices that need a word of explanation, or bring fields of their own. */
export function SelectableTile({
  title,
  description,
  reason,
  isSelected,
  isDisabled = false,
  onSelect,
  onBlur,
  icon,
  testID,
  children,
}: Props) {
  const hasChoice = useContext(HasChoiceContext);
  const explanationId = useId();
  const isRefused = isDisabled && Boolean(reason);
  const explanation = isRefused ? reason : description;
  return (
    <View
      className={mergeClasses(
        'rounded-lg border',
        isSelected ? 'border-primary-600 bg-primary-50' : 'border-outline-300',
        isDisabled && !isSelected && 'opacity-60',
      )}
    >
      <Pressable
        role="radio"
        aria-checked={isSelected}
        aria-label={title}
        {...{ 'aria-describedby': explanation ? explanationId : undefined }}
        tabIndex={isSelected || !hasChoice ? 0 : -1}
        disabled={isDisabled}
        testID={testID}
        onBlur={onBlur}
        onPress={() => !isSelected && onSelect()}
        className="min-h-11 flex-row items-center gap-3 rounded-lg p-4"
      >
        {icon && (
          <View
            className={mergeClasses(
              'size-10 shrink-0 items-center justify-center rounded-md',
              isSelected ? 'bg-primary-100' : 'bg-background-100',
            )}
          >
            <Icon
              as={icon}
              className={mergeClasses('size-5', isSelected ? 'text-primary-700' : 'text-typography-600')}
            />
          </View>
        )}
        <View className="min-w-0 flex-1 gap-1">
          <Text className={isSelected ? 'font-semibold' : 'font-medium'}>{title}</Text>
          {explanation ? (
            <Text
              nativeID={explanationId}
              className={mergeClasses('text-xs', isRefused ? 'text-error-600' : 'text-typography-500')}
            >
              {explanation}
            </Text>
          ) : null}
        </View>
        {/* The check mark's room is kept, so that texts don't wrap anew when the choice changes. */}
        <View className="size-5 shrink-0">{isSelected && <Icon as={Check} className="size-5 text-primary-700" />}</View>
      </Pressable>
      {children ? <View className="px-4 pb-4">{children}</View> : null}
    </View>
  );
}
