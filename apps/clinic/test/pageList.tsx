import { type ComponentProps, Fragment, type ReactElement } from 'react';
import type { PageList as RealPageList } from '#/components/lists/PageList';

/**
 * jsdom has no layout, so the real list would draw no rows. This one draws them all:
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
