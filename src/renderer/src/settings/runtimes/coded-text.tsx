/** Renders a text in which the parts between backquotes are code. */
export const CodedText = ({ children }: { children: string }) => (
  <p className="rt-hint">
    {children.split('`').map((part, i) =>
      i % 2 ? (
        <code key={i} className="bw-code">
          {part}
        </code>
      ) : (
        part
      ),
    )}
  </p>
);
