import type { ComponentProps, ReactNode } from 'react';
import { ListToolbar } from '#/components/lists/ListToolbar';
import type { SearchField } from '#/components/SearchField';
import { useInAccountHeader } from './accountHeader';

type Props = {
  search: ComponentProps<typeof SearchField>;
  /** The filters. */
  pills: ReactNode;
  /** Changes how the list is shown. */
  options?: ReactNode;
  /** Stands in the page's header where there is room. */
  exportButton: ReactNode;
  /** Names the chosen filters. */
  filterWords: ReactNode;
};

/** Stands above the list of an account's tab and scrolls with it. */
export function AccountToolbar({ search, pills, options, exportButton, filterWords }: Props) {
  const isExportElsewhere = useInAccountHeader(exportButton);
  return (
    <>
      <ListToolbar
        className="py-2"
        search={search}
        pills={pills}
        options={options}
        exportButton={!isExportElsewhere && exportButton}
      />
      {filterWords}
    </>
  );
}
