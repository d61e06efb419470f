import { type Href, usePathname } from 'expo-router';
import type { ComponentProps } from 'react';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { useTwoPanelLayoutSlots } from '#/components/panels/TwoPanelProvider';

type Props = Pick<ComponentProps<typeof ListDetailItem>, 'main' | 'sub' | 'media' | 'className' | 'testID'> & {
  /** The account's address; those of its tabs begin with it. */
  path: string;
};

/** A link to the account of a lab or a member. */
export function AccountLink({ path, ...row }: Props) {
  const isAlone = useTwoPanelLayoutSlots().length === 1;
  const isActive = `${usePathname()}/`.startsWith(`${path}/`);
  return (
    <ListDetailItem
      {...row}
      href={`${path}/transactions` as Href}
      isActive={!isAlone && isActive}
      navigates={isAlone}
    />
  );
}
