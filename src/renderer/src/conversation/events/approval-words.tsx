import { useLayoutEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';

interface ApprovalWordsProps {
  text: string;
  /** Else a long text is cut, and `onCut` hears of it. */
  whole: boolean;
  onCut: (cut: boolean) => void;
}

/** What exactly an agent wants to do. Nothing of it may hide behind a scroll bar while the person decides. */
export function ApprovalWords({ text, whole, onCut }: ApprovalWordsProps) {
  const words = useRef<HTMLPreElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text takes other room
  useLayoutEffect(() => {
    const pre = words.current!;
    const measure = () => {
      const cut = pre.scrollHeight > pre.clientHeight + 1;
      pre.toggleAttribute('data-cut', cut);
      onCut(cut);
    };
    measure();
    const sizes = new ResizeObserver(measure);
    sizes.observe(pre);
    return () => sizes.disconnect();
  }, [text, whole, onCut]);
  return (
    <>
      <pre ref={words} className="os-approval-what" data-asked={whole ? 'whole' : 'start'}>
        {text}
      </pre>
      <p className="os-approval-more msg-hint">{translate('osApproval.goesOn')}</p>
    </>
  );
}
