import { type ComponentProps, Fragment, type ReactElement } from 'react';
import type { PageList as RealPageList } from '#/components/lists/PageList';

/**
 * Without a layout, the list of a tab finds no row in sight. This one draws them all:
 *
 *     vi.mock('#/components/lists/PageList', () => import('#test/pageList'));
 */
export const PageList = ({
  rows,
  keyOf,
  renderItem,
  ListHeaderComponent,
  ListEmptyComponent,
}: ComponentProps<typeof RealPageList>) => (
  <>
    {ListHeaderComponent as ReactElement}
    {rows.map((item, index) => (
      <Fragment key={keyOf(item, index)}>{renderItem({ item, index })}</Fragment>
    ))}
    {rows.length === 0 && (ListEmptyComponent as ReactElement)}
  </>
);
