import type { ComponentProps, ReactNode } from 'react';
import { ListToolbar } from '#/components/lists/ListToolbar';
import type { SearchField } from '#/components/SearchField';
import { useInAccountHeader } from './accountHeader';

type Props = {
  search: ComponentProps<typeof SearchField>;
  /** What narrows the list. */
  pills: ReactNode;
  /** How the list is shown. */
  options?: ReactNode;
  /** Stands in the page's header where there is room. */
  exportButton: ReactNode;
  /** Says what the list is narrowed to. */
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
