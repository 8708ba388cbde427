export const useNavHistory = (): void => {};
