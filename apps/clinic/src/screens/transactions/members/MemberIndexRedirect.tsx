import { type Href, Redirect, useLocalSearchParams } from 'expo-router';
import { DEFAULT_MEMBER_TAB, MEMBER_TABS } from './memberPage';

/** Redirects from the address of a member's account to one of its tabs. */
export function MemberIndexRedirect() {
  const { tab, ...params } = useLocalSearchParams<Record<string, string>>();
  const shown = MEMBER_TABS.find((known) => known === tab) ?? DEFAULT_MEMBER_TAB;
  return <Redirect href={{ pathname: `/transactions/members/[memberId]/${shown}`, params } as Href} />;
}
