import { View, type ViewProps } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';

/** The box of a day's header, above its column. */
export const DefaultHeaderRowCell = ({ cellWidth, className, ...props }: ViewProps & { cellWidth: number }) => (
  <View
    className={mergeClasses('h-full items-center justify-center gap-0.5 py-1', className)}
    style={{ width: cellWidth }}
    {...props}
  />
);
