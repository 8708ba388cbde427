let clientName: string | null = null;

/** What kind of client this is ("mac", "windows", …), as the service hears it; null when unknown. */
export const getClientName = () => clientName;

export const setClientName = (name: string | null) => {
  clientName = name;
};
