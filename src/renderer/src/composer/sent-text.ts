/** Without the blanks around it. A copied table whose first cell is empty keeps it: the tab there is part of the table. */
export const sentText = (text: string): string => text.trimEnd().replace(/^(?!\t+\S.*(?:\t|\n.*\t))\s+/, '');
