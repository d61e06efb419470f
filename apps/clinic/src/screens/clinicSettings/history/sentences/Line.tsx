import type { ReactNode } from 'react';
import { Text } from '#/components/Text';

/** The pieces of one sentence, which flow as one paragraph. */
export const Line = ({ children }: { children: ReactNode }) => <Text className="text-base">{children}</Text>;
