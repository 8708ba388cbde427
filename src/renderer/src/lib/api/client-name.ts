let clientName: string | null = null;

/** Returns the kind of client that is reported to the service, such as "mac" or "windows". Null if unknown. */
export const getClientName = () => clientName;

export const setClientName = (name: string | null) => {
  clientName = name;
};
