import { Group } from 'bolm-ui/group';
import { type ReactNode, useRef } from 'react';
import { useLostFocus } from '@/ui/row-focus';

/** Shows rows with menus in a list that scrolls if there are many. */
export function WordList({ children }: { children: ReactNode }) {
  const list = useRef<HTMLDivElement>(null);
  useLostFocus(list);
  return (
    <div ref={list} className="privacy-list bw-scroll">
      <Group divided>{children}</Group>
    </div>
  );
}
