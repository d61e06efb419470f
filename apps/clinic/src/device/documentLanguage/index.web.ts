import { useLayoutEffect } from 'react';

let fallbackLanguage = 'ar';
const inForce: string[] = [];

const apply = () => {
  const language = inForce.at(-1) ?? fallbackLanguage;
  document.documentElement.lang = language;
  document.documentElement.dir = language.startsWith('ar') ? 'rtl' : 'ltr';
};

/** Tells the browser, and with it screen readers and fonts, which language the page is written in. */
export const useDocumentLanguage = (language: string, { fallback = false } = {}) => {
  useLayoutEffect(() => {
    if (fallback) {
      fallbackLanguage = language;
      return apply();
    }
    inForce.push(language);
    apply();
    return () => {
      inForce.splice(inForce.lastIndexOf(language), 1);
      apply();
    };
  }, [language, fallback]);
};
