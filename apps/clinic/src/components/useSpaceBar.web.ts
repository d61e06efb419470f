import { useEffect } from 'react';

const CHOICES = ['radio', 'checkbox', 'switch', 'tab', 'menuitem', 'menuitemcheckbox']
  .map((role) => `[role="${role}"]`)
  .join();

/** Lets the space bar press every kind of choice: react-native-web has it press buttons alone. */
export const useSpaceBar = () =>
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      const { target } = event;
      if (event.key !== ' ' || event.repeat || event.defaultPrevented) return;
      if (!(target instanceof HTMLElement) || target instanceof HTMLButtonElement || !target.matches(CHOICES)) return;
      // Otherwise the page scrolls.
      event.preventDefault();
      target.click();
    };
    document.addEventListener('keydown', press);
    return () => document.removeEventListener('keydown', press);
  }, []);
