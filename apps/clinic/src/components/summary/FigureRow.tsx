import { Children, isValidElement, type ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = {
  children: ReactNode;
  /** The figures are close to each other, instead of sharing the page's width. */
  isTight?: boolean;
  testID?: string;
};

/**
 * Figures side by side, separated by lines; those without room wrap. Each figure has its line before it, and a negative
 * margin cuts off the line at the start of a row.
 */
export const FigureRow = ({ children, isTight = false, testID }: Props) => (
  <View testID={testID} className={mergeClasses('-my-1 min-w-0 overflow-hidden py-1', !isTight && 'flex-1')}>
    <View className="-ms-4 flex-row flex-wrap gap-y-3">
      {Children.toArray(children).map((figure, index) => (
        <View
          key={isValidElement(figure) ? figure.key : index}
          className={mergeClasses('max-w-full px-4', isTight ? 'min-w-28' : 'min-w-32 grow')}
        >
          <View className="absolute start-0 top-0 bottom-0 w-px bg-outline-200" />
          {figure}
        </View>
      ))}
    </View>
  </View>
);
