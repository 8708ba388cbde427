import { createContext } from 'react';

/** Id of the text that explains a row's control: who steps from control to control hears it along. */
export const RowExplanation = createContext<string | undefined>(undefined);
