import Share from 'lucide-react-native/icons/share';
import type { ComponentProps } from 'react';
import { ExportMenuButton } from '../../../components/export/ExportMenuButton';
import { useIsAtLeast } from '../../../components/viewport';

type Props<Row, Filters extends object> = Pick<
  ComponentProps<typeof ExportMenuButton<Row, Filters>>,
  'config' | 'filters' | 'fetchRows' | 'title' | 'isEmpty'
>;

/** Takes a list of an account out of the application, with what it was narrowed to. */
export function AccountExportButton<Row, Filters extends object>(list: Props<Row, Filters>) {
  const isWide = useIsAtLeast('xl');
  return (
    <ExportMenuButton
      {...list}
      iconComponent={Share}
      variant={isWide ? 'outline' : 'link'}
      textClassName={isWide ? undefined : 'sr-only'}
      className={isWide ? undefined : 'size-11'}
    />
  );
}
