import { Children, isValidElement, type ReactNode } from 'react';
import { View } from 'react-native';

/**
 * Free figures side by side, parted by lines: none is cut, what finds no room goes below. Every figure brings the line
 * before it, in a margin that is cut off.
 */
export const FigureRow = ({ children, testID }: { children: ReactNode; testID?: string }) => (
  <View testID={testID} className="-my-1 min-w-0 flex-1 overflow-hidden py-1">
    <View className="-ms-4 flex-row flex-wrap gap-y-3">
      {Children.toArray(children).map((figure, index) => (
        <View key={isValidElement(figure) ? figure.key : index} className="min-w-32 max-w-full grow px-4">
          <View className="absolute start-0 top-0 bottom-0 w-px bg-outline-200" />
          {figure}
        </View>
      ))}
    </View>
  </View>
);
