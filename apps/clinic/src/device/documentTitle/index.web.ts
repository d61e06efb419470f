import { useEffect } from 'react';

const APPLICATION = document.title;

/** Names the browser's tab after what it shows; null leaves it the application's own name. */
export const useDocumentTitle = (title: string | null) => {
  useEffect(() => {
    if (!title) return;
    document.title = title;
    return () => {
      // The next screen may have named the tab already.
      if (document.title === title) document.title = APPLICATION;
    };
  }, [title]);
};
