import { View, type ViewProps } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';

/**
 * The frame of a panel: the one box around content, on pages that consist of panels. On the home page it begins with a
 * `PanelTitle`.
 *
 *     <Panel className="shrink grow-0">
 *       <PanelTitle title="المهام" />
 */
export function Panel({ className, ...props }: ViewProps) {
  return (
    <View
      className={mergeClasses(
        'h-full w-full overflow-hidden rounded-lg border border-outline-200 bg-surface p-4 shadow-sm',
        className,
      )}
      {...props}
    />
  );
}
