import { useIsFocused, useRouter } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { PageAddress } from '#/library/lists/urlState/address';
import { useOrganization } from '#/library/user/organizationContext';

type Props = {
  /** The account's address; those of its tabs begin with it. */
  basePath: string;
  children: ReactNode;
};

/** The page of one account. It belongs to a clinic, and closes when another one is chosen. */
export function AccountLayout({ basePath, children }: Props) {
  const router = useRouter();
  const { organizationId } = useOrganization();
  const [openedIn] = useState(organizationId);
  const isFocused = useIsFocused();
  const isLeft = organizationId !== openedIn;
  useEffect(() => {
    if (isLeft && isFocused) router.dismissTo('/transactions');
  }, [isLeft, isFocused, router]);
  return (
    <View className="flex-1 bg-background-0">
      {!isLeft && (
        <PageAddress basePath={basePath}>
          <ThemedSuspenseAndErrorBoundary key={basePath}>{children}</ThemedSuspenseAndErrorBoundary>
        </PageAddress>
      )}
    </View>
  );
}
