/** The application’s mark, for documents that cannot load files. */
export const LOGO_DATA_URI =
  "data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 64 64'%3E%3Crect width='64' height='64' rx='14' fill='%232b6c75'/%3E%3Cpath d='M21 14c-7 0-11 5-10 12 .8 5.500 3.500 8 4.500 14C16.500 46 17 52 20.500 52c4.500 0 4-13 11.500-13s7 13 11.500 13c3.500 0 4-6 5-12 1-6 3.700-8.500 4.500-14 1-7-3-12-10-12-5 0-7 2.500-11 2.500S26 14 21 14z' fill='%23fff'/%3E%3C/svg%3E";
