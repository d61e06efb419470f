/*
 * Shows a setting as a group of radio tiles, each with a preview, a label, a description and a
 * sublabel. The component keeps no choice of its own: the chosen tile follows from `value`, and a
 * press only reports the tile's value to `onChange`. Arrow keys take the same path, since
 * `radioKeys` focuses the next enabled tile and clicks it. The tiles share one tab stop, which
 * depends on whether any option matches `value`.
 */
import Check from 'lucide-react-native/icons/check';
import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon } from '../Icon';
import { ResponsiveHorizontalScrollView } from '../pills/ResponsiveHorizontalScrollView';
import { radioKeys, radioTabIndex } from '../radioKeys';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';
import { PreferenceHeading, PreferenceNote, type PreferenceOption } from './PreferenceHeading';

export type PreviewTileOption<Value extends string> = PreferenceOption<Value> & {
  /**
   * A string is drawn here in the tile's own bold style and left to right; any other node is
   * rendered as it is.
   */
  sublabel?: ReactNode;
  /**
   * Hidden from screen readers, which get the tile's name from `label`, so it must not be the only
   * place where something is said.
   */
  preview: ReactNode;
};

type Props<Value extends string> = {
  /**
   * Heads the setting and also names the radio group for screen readers.
   */
  title: string;
  hint?: string;
  /**
   * If undefined, or equal to no option's value, no tile is marked as chosen.
   */
  value: Value | undefined;
  /**
   * The values must differ from each other: they serve as React keys and as endings of the test
   * IDs.
   */
  options: readonly PreviewTileOption<Value>[];
  /**
   * Called for each press on an enabled tile, also on the one that is already chosen.
   */
  onChange: (value: Value) => void;
  isDisabled?: boolean;
  /** For three tiles beside each other on a phone. */
  narrow?: boolean;
  /**
   * Also the start of each tile's ID: "digits" gives "digits-latn" for the option "latn". Without
   * it, the tiles have none.
   */
  testID?: string;
};

/** A preference whose choices are tiles, each with a preview. */
export function PreviewTileChoice<Value extends string>({
  title,
  hint,
  value,
  options,
  onChange,
  isDisabled = false,
  narrow = false,
  testID,
}: Props<Value>) {
  const isTouch = useIsTouch();
  // Without a match the first tile must take the tab stop, or Tab would reach none. For the
  // options "arab" and "latn", the value "latn" gives the tab indexes -1 and 0, and an unknown
  // "thai" gives 0 and -1.
  const hasChoice = options.some((option) => option.value === value);
  return (
    <View testID={testID} className="gap-3">
      <PreferenceHeading title={title} description={hint} />
      <View role="radiogroup" aria-label={title} {...radioKeys()}>
        {/* Labels wrap before the row scrolls, and all tiles are as wide as the longest word needs. */}
        <ResponsiveHorizontalScrollView
          className={mergeClasses(
            'min-w-full',
            narrow ? 'gap-1.5' : 'gap-2',
            isTouch && 'web:grid web:w-min web:auto-cols-[1fr] web:grid-flow-col',
          )}
        >
          {options.map((option, index) => {
            const isChosen = option.value === value;
            return (
              <Pressable
                key={option.value}
                role="radio"
                aria-checked={isChosen}
                aria-label={option.label}
                tabIndex={radioTabIndex(isChosen, index === 0, hasChoice)}
                disabled={isDisabled}
                testID={testID && `${testID}-${option.value}`}
                onPress={() => onChange(option.value)}
                className={mergeClasses(
                  'flex-1 gap-1 rounded-lg border web:min-w-auto',
                  narrow ? 'p-2' : 'p-3',
                  isChosen ? 'border-primary-600 bg-primary-50' : 'border-outline-300',
                  isDisabled && 'opacity-60',
                )}
              >
                {/* With padding and border, the tile is at least 136 wide, or 96 if `narrow`. */}
                <View
                  aria-hidden
                  className={mergeClasses(
                    'min-h-13 justify-center overflow-hidden',
                    narrow ? 'min-w-19.5' : 'min-w-27.5',
                  )}
                >
                  {option.preview}
                </View>
                <View className="flex-row items-center gap-1.5">
                  {isChosen && <Icon as={Check} className="size-4 text-primary-700" />}
                  <Text className={mergeClasses('shrink text-sm', isChosen && 'font-semibold text-primary-800')}>
                    {option.label}
                  </Text>
                </View>
                <PreferenceNote>{option.description}</PreferenceNote>
                {typeof option.sublabel === 'string' ? (
                  <Text className="font-semibold text-primary-700 text-sm" style={{ writingDirection: 'ltr' }}>
                    {option.sublabel}
                  </Text>
                ) : (
                  option.sublabel
                )}
              </Pressable>
            );
          })}
        </ResponsiveHorizontalScrollView>
      </View>
    </View>
  );
}
