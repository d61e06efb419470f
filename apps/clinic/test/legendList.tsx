import { type ComponentType, Fragment, type ReactNode } from 'react';

type Props = {
  data: unknown[];
  renderItem: (row: { item: unknown; index: number }) => ReactNode;
  keyExtractor: (item: unknown) => string;
  ListEmptyComponent?: ReactNode;
  ListFooterComponent?: ReactNode | ComponentType;
};

/**
 * Tests have no room in which the list would draw its rows. This one draws them all:
 *
 *     vi.mock('@legendapp/list/react-native', () => import('../../../../test/legendList'));
 */
export const LegendList = ({
  data,
  renderItem,
  keyExtractor,
  ListEmptyComponent,
  ListFooterComponent: Footer,
}: Props) => (
  <>
    {data.map((item, index) => (
      <Fragment key={keyExtractor(item)}>{renderItem({ item, index })}</Fragment>
    ))}
    {data.length === 0 && ListEmptyComponent}
    {typeof Footer === 'function' ? <Footer /> : Footer}
  </>
);
