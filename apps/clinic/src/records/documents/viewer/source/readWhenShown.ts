/** Queries of a picture run when it is shown, offline as well, and again only when its key changes. */
export const readWhenShown = {
  networkMode: 'always',
  retry: false,
  refetchOnWindowFocus: false,
  refetchOnReconnect: false,
  staleTime: 0,
  gcTime: 0,
} as const;
