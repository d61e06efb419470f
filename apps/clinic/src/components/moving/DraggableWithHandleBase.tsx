import { View, type ViewProps } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { RowNameContext } from '../rowName';
import { RowHandle, type RowHandleProps } from './RowHandle';

type Props = ViewProps & {
  /** Without them the row has no handle. */
  handleProps?: Pick<RowHandleProps, 'id' | 'label'>;
  handleClassName?: string;
  disabled?: boolean;
};

/** The layout of a row in a stack: its handle, then its content. */
export const DraggableWithHandleBase = ({
  handleProps,
  handleClassName,
  disabled,
  className,
  children,
  ...view
}: Props) => (
  <View {...view} className={mergeClasses('flex-row items-center gap-1', className)}>
    {handleProps && <RowHandle {...handleProps} isDisabled={disabled} className={handleClassName} />}
    <RowNameContext value={handleProps?.label}>{children}</RowNameContext>
  </View>
);
