import type { Ability } from '@quorvelane/domain/permissions';
import { useNavigation } from 'expo-router';
import { useEffect } from 'react';
import { useCanAll } from '#/library/permissions/useCan';
import type { Address } from './address';

type Options = {
  /** The parameter of the address that asks for the action, with its value. */
  param: string;
  value: string;
  /** All of them are needed. */
  abilities: readonly Ability[];
  run: () => void;
};

type Route = { setParams: (change: object) => void; getParent: () => Route | undefined };

/**
 * Does what a link asks for, as "/patients?new=patient" does. The link is used up by it: a reload doesn't do it again,
 * nor does a press on the page's tab, and a second press on the same link does.
 */
export const useLinkedAction = (
  { params, setParams, isFocused }: Address,
  { param, value, abilities, run }: Options,
) => {
  const { ok } = useCanAll(abilities);
  const route = useNavigation<Route>();
  const isAsked = isFocused && params[param] === value;
  useEffect(() => {
    if (!isAsked) return;
    // At the start of the application the navigators around a page come into being a moment after it.
    const timer = setTimeout(() => {
      setParams({ [param]: undefined });
      // The routes around the page keep what they were opened with, and would ask again as soon as its own say nothing.
      const used = { [param]: undefined, screen: undefined, params: undefined };
      for (let around: Route | undefined = route; around; around = around.getParent()) around.setParams(used);
      if (ok) run();
    });
    return () => clearTimeout(timer);
  }, [isAsked, ok, param, route, run, setParams]);
};
