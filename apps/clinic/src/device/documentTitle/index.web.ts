import { useEffect } from 'react';

/** Names the browser's tab after what it shows; null leaves it the application's own name. */
export const useDocumentTitle = (title: string | null) => {
  useEffect(() => {
    if (!title) return;
    const own = document.title;
    document.title = title;
    return () => {
      document.title = own;
    };
  }, [title]);
};
