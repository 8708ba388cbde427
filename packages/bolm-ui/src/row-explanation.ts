import { createContext } from 'react';

/** The id of the text that explains a row's control. Screen readers read it together with the control. */
export const RowExplanation = createContext<string | undefined>(undefined);
