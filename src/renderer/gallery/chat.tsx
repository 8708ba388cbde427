/*
 * Renders the chat components as one sample conversation with a composer, filled with fixed data,
 * so that they can be seen and tried without a server. A few pieces of local state connect them:
 * the typed text feeds the privacy marks and the send button, a chosen image opens in the
 * lightbox, and a jump pill starts the tour. Questions and tiles go through the same kind of
 * reader functions as raw data would, and are skipped if these return nothing. Other handlers do
 * nothing or just settle a promise, so no action leaves the page, except that charts can be
 * exported as files.
 */
import { Avatar, AvatarStack } from 'bolm-ui/avatar';
import { Button } from 'bolm-ui/button';
import { Chart } from 'bolm-ui/chart/chart';
import type { ChartData } from 'bolm-ui/chart/data';
import { AttachmentChip, AttachmentTray } from 'bolm-ui/chat/attachment-chip';
import { ChannelHeader } from 'bolm-ui/chat/channel-header';
import { ComposerCard, SendButton } from 'bolm-ui/chat/composer-card';
import { DropOverlay } from 'bolm-ui/chat/drop-overlay';
import { FileRow } from 'bolm-ui/chat/file-row';
import { FoldRow } from 'bolm-ui/chat/fold-row';
import { HoverAction, HoverBar, RepliesButton } from 'bolm-ui/chat/hover-bar';
import { ImageTiles } from 'bolm-ui/chat/image-tiles';
import { JumpPill } from 'bolm-ui/chat/jump-pill';
import { Lightbox } from 'bolm-ui/chat/lightbox';
import { TextLine } from 'bolm-ui/chat/line';
import { MessageCard } from 'bolm-ui/chat/message-card';
import { QuestionCard, questionLabels, readQuestion } from 'bolm-ui/chat/question-card';
import { SystemTile } from 'bolm-ui/chat/system-tile';
import { parseTile } from 'bolm-ui/chat/tile';
import { TileCard, tileLabels } from 'bolm-ui/chat/tile-card';
import { CoachMark } from 'bolm-ui/coach-mark';
import { IconButton } from 'bolm-ui/icon-button';
import { Meter } from 'bolm-ui/meter';
import { MarksNote, marksMenuLabels } from 'bolm-ui/privacy/marks-menu';
import { MarksMirror } from 'bolm-ui/privacy/marks-mirror';
import { PseudonymChip, type PseudonymMode, pseudonymChipLabels } from 'bolm-ui/privacy/pseudonym-chip';
import { locateSpans } from 'bolm-ui/privacy/spans';
import { ErrorBox } from 'bolm-ui/tools/error-box';
import { saveBlob } from 'bolm-ui/tools/save-blob';
import { TableTool } from 'bolm-ui/tools/table-tool';
import { useRef, useState } from 'react';
import { currentLang } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { uiLocale } from '@/ui/dates';
import { chartLabels, errorBoxLabels, tableLabels } from '@/ui/tool-labels';
import { say } from './say';
import { Section } from './section';

/**
 * Draws a picture as an SVG data URL, so the gallery needs no image files. The markup has to be
 * encoded, because a bare `%` as in `100%` would be read as the start of an escape. The circle's
 * hue is 30 degrees further than the background's: `picture(210)` has a background of 210 and a
 * circle of 240.
 */
const picture = (hue: number, w = 640, h = 480) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}"><rect width="100%" height="100%" fill="hsl(${hue} 45% 62%)"/><circle cx="70%" cy="35%" r="90" fill="hsl(${hue + 30} 70% 78%)"/></svg>`,
  )}`;
/**
 * The width and height given here have to match the defaults of `picture`, which draws at 640 by
 * 480. The ids count from 0 and the names from 1, so the item with id `0` is `Skizze 1.png`. The
 * composer's first attachment has that name and the same hue.
 */
const PICTURES = [210, 30, 150, 280, 80].map((hue, i) => ({
  id: String(i),
  src: picture(hue),
  alt: `Skizze ${i + 1}`,
  name: `Skizze ${i + 1}.png`,
  width: 640,
  height: 480,
}));

/**
 * Each city yields two rows, so the eight cities make 16, enough to try the table with more than a
 * handful. For Hamburg, `i` is 1: its rows show 4 * 1240 = 4960 € with 3 %, and 2 * 930 = 1860 €
 * with -1 %. The first cell serves as the row's key and the cell texts as keys within a row, so
 * names must stay unique and no row may repeat a text.
 */
const ROWS = ['Berlin', 'Hamburg', 'Köln', 'Leipzig', 'Bremen', 'Mainz', 'Kiel', 'Ulm'].flatMap((city, i) => [
  [city, `${(i + 3) * 1240} €`, `${i + 2} %`],
  [`${city} Süd`, `${(i + 1) * 930} €`, `-${i} %`],
]);

/**
 * There are eight labels, so a series with more values would have some without a month.
 */
const MONTHS = ['Jan', 'Feb', 'Mrz', 'Apr', 'Mai', 'Jun', 'Jul', 'Aug'];
/**
 * Builds the data of one chart from its type and a record of named series. The labels are cut to
 * the length of the first series, so all series of a chart should be equally long: the pie's four
 * values get `Jan` to `Apr`, and an empty series gets no labels. The type also serves as the id,
 * which therefore repeats when two charts have the same type.
 */
const chart = (
  type: ChartData['type'],
  series: Record<string, (number | null)[]>,
  stacked = false,
): ChartData => ({
  id: type,
  type,
  title: { bar: 'Umsatz', line: 'Anfragen', area: 'Antwortzeit', pie: 'Kanäle' }[type],
  unit: type === 'pie' || type === 'bar' ? '€' : '',
  labels: MONTHS.slice(0, Object.values(series)[0]?.length),
  series: Object.entries(series).map(([name, values]) => ({ name, values })),
  stacked,
});
/**
 * Besides ordinary data, this covers the edge cases. The `null` in `Mail` stands for a missing
 * April; it keeps its place, so that the later values stay with their months. The last chart has a
 * series without values, to show what an empty chart looks like. Two charts share the id `bar`,
 * which is why the list below uses the index as key.
 */
const CHARTS = [
  chart('bar', {
    Berlin: [12400, 13100, 9800, 15200, 16800, 14100, 17300, 18200],
    Köln: [8200, 7900, 9100, 8800, 10200, 11900, 9700, 12400],
  }),
  chart('line', {
    Mail: [42, 55, 48, null, 71, 66, 80, 92],
    Chat: [12, 18, 25, 31, 28, 44, 52, 61],
    Anruf: [8, 6, 9, 7, 5, 9, 4, 6],
  }),
  chart('area', { Minuten: [14, 12, 13, 9, 8, 8, 6, 5] }),
  chart('pie', { Anteil: [5200, 3100, 1800, 900] }),
  chart('bar', { Leer: [] }),
];

/**
 * Read once when the module loads. With `?text=Hallo` in the page's address, the composer starts
 * with that word, so a filled state can be opened directly.
 */
const wish = new URLSearchParams(location.search);

export function Chat() {
  // The parameter only sets the first value; typing replaces it, and sending just empties the
  // field. A missing parameter gives `null`, which becomes an empty text and leaves the send
  // button idle. Any character counts as text, even a single space.
  const [text, setText] = useState(wish.get('text') ?? '');
  // Shared by the mirror, which gets the field to work with, and by the marks' note, which hands
  // the focus back to it. It is `null` until the field is mounted.
  const field = useRef<HTMLTextAreaElement>(null);
  // Derived from the text on each render instead of being stored, so the marks can't lag behind
  // what was typed. The mirror and the note get the same spans, and the note is left out when
  // there are none. The name and placeholder are those of the chip in the message above.
  const spans = locateSpans(text, [{ original: 'Anna Berg', placeholder: 'PERSON_1', type: 'person' }]);
  const [fold, setFold] = useState(false);
  // Position in `PICTURES`, or `null` while no picture is chosen. The tiles and the lightbox must
  // get the same array in the same order, or a click would open another picture. Position 0 is a
  // real picture, so test for `null` and not for a falsy value.
  const [index, setIndex] = useState<number | null>(null);
  // Held here because the chip doesn't keep its mode itself: it reports a choice through `onMode`
  // and shows it once the new value comes back.
  const [mode, setMode] = useState<PseudonymMode>('real');
  // Step of the tour, or `null` while it isn't running. The first jump pill sets it to 0; going on
  // leads from 0 to 1 and from 1 to `null`, which ends the tour, and skipping ends it at once. The
  // shown number is one higher, so step 0 reads “Step 1 of 2”. A third step would need changes to
  // `total`, to the label and to `onNext`, which ends after step 1.
  const [step, setStep] = useState<number | null>(null);
  // The tour at the end is rendered only while `step` isn't `null`; a plain truth test would hide
  // step 0. Its target is measured during rendering by the composer's id, so that id has to stay
  // the same in both places. This works because the tour starts with a click, when the composer is
  // already in the document. The lightbox, in contrast, is always rendered and gets `null` as its
  // index.
  return (
    <Section title={say('Unterhaltung', 'Conversation')}>
      <div className="gl-chat">
        <ChannelHeader
          title="marketing"
          description={say('Kampagne Frühjahr, Texte und Bilder', 'Spring campaign, copy and pictures')}
          members={
            <AvatarStack>
              {['a', 'b', 'c'].map((seed) => (
                <AgentAvatar key={seed} seed={seed} size={22} still />
              ))}
            </AvatarStack>
          }
          memberCount={5}
          membersLabel={say('5 Mitglieder', '5 members')}
          actions={
            <>
              <IconButton icon="wave" label={say('Anruf', 'Call')} />
              <IconButton icon="more" label={say('Mehr', 'More')} />
            </>
          }
        />
        <div className="gl-stream">
          <TextLine>{say('Heute', 'Today')}</TextLine>
          <div data-hoverbar-row>
            <p>
              {say('Der Entwurf für ', 'The draft for ')}
              <PseudonymChip
                original="Anna Berg"
                placeholder="PERSON_1"
                type="person"
                typeLabel={say('Person', 'Person')}
                mode={mode}
                onMode={setMode}
                labels={pseudonymChipLabels[currentLang()]}
                onReject={() => {}}
              />
              {say(' liegt bei. Soll ich ihn senden?', ' is attached. Shall I send it?')}
            </p>
            <HoverBar label={say('Aktionen', 'Actions')} time="09:41">
              <HoverAction icon="thread" label={say('Im Thread antworten', 'Reply in thread')} />
              <HoverAction icon="more" label={say('Mehr', 'More')} />
            </HoverBar>
            <RepliesButton
              label={say('3 Antworten', '3 replies')}
              avatars={<Avatar size={18} fallback="M" />}
            />
          </div>
          <ImageTiles items={PICTURES} openLabel={say('Bild öffnen', 'Open image')} onOpen={setIndex} />
          <FileRow
            name="Frühjahrskampagne-Briefing.pdf"
            icon="fileText"
            meta="PDF · 1,2 MB"
            action={<IconButton size="sm" icon="download" label={say('Laden', 'Download')} />}
          />
          <SystemTile
            icon="clock"
            title={say('Jeden Montag', 'Every Monday')}
            detail={say('Wochenbericht schreiben', 'Write the weekly report')}
            time="09:00"
          />
          <SystemTile
            icon="alert"
            tone="waiting"
            title={say('Kontext voll', 'Context full')}
            time="09:12"
            action={<Button size="sm">{say('Zusammenfassen', 'Summarize')}</Button>}
          />
          <MessageCard
            emphasis="strong"
            art={<AgentAvatar seed="post" size={36} />}
            title={say('E-Mail an Nordlicht GmbH', 'Email to Nordlicht GmbH')}
            status={say('Wartet auf deine Freigabe', 'Waiting for your approval')}
            statusTone="accent"
            facts={[
              {
                key: say('Betreff', 'Subject'),
                value: say('Angebot Frühjahr', 'Spring offer'),
                icon: 'mail',
              },
              { key: say('Von', 'From'), value: 'post@zavi.example', mono: true },
            ]}
            actions={
              <>
                <Button>{say('Ändern', 'Edit')}</Button>
                <Button variant="primary">{say('Senden', 'Send')}</Button>
              </>
            }
          />
          {[null, { option_ids: ['b'], user_id: 'me' }].map((answer) => {
            // Runs twice, for an open question and for one answered with option `b`. The answer's
            // `user_id` equals the card's `myId`, so it counts as the viewer's own answer. The
            // data has the field names of the raw form, such as `option_ids`, and `readQuestion`
            // turns it into what the card takes.
            const question = readQuestion({
              id: 'q',
              question: say('Wann soll ich den Bericht schicken?', 'When shall I send the report?'),
              options: [
                { id: 'a', label: say('Heute Abend', 'Tonight') },
                {
                  id: 'b',
                  label: say('Morgen früh', 'Tomorrow morning'),
                  detail: say('An alle im Team', 'To everyone in the team'),
                },
              ],
              allow_other: true,
              answer,
            });
            // The reader may return nothing, and then no card is rendered. The keys are `null` and
            // `[object Object]`, which differ only as long as the list has a single answer object.
            // Answering waits 800 ms, so that the card's pending state can be seen, but stores
            // nothing here.
            return (
              question && (
                <QuestionCard
                  key={String(answer)}
                  question={question}
                  myId="me"
                  labels={questionLabels[currentLang()]}
                  onAnswer={() => new Promise((done) => setTimeout(done, 800))}
                />
              )
            );
          })}
          {['open', 'expired'].map((state) => {
            // The same tile is read in both states, so that only `state` makes the difference
            // between the two cards. Its note is a required input, which allows trying an action
            // with the field left empty.
            const tile = parseTile({
              state,
              title: say('Urlaubsantrag von Jo', 'Holiday request from Jo'),
              text: say('12. bis 16. Mai, fünf Tage.', '12 to 16 May, five days.'),
              inputs: [{ id: 'note', label: say('Anmerkung', 'Note'), required: true }],
              actions: [
                { id: 'no', label: say('Ablehnen', 'Decline') },
                { id: 'yes', label: say('Genehmigen', 'Approve'), style: 'primary' },
              ],
            });
            // The state is the key, so each may appear only once in the list. The tile contains no
            // chart or image, so `renderChart` can return `null`. Actions resolve at once, without
            // a visible wait as in the question above.
            return (
              tile && (
                <TileCard
                  key={state}
                  tile={tile}
                  labels={tileLabels[currentLang()]}
                  imageUrl={(image) => image.url}
                  renderChart={() => null}
                  onAction={() => Promise.resolve()}
                  onLink={() => {}}
                  onImage={() => {}}
                />
              )
            );
          })}
          <TableTool labels={tableLabels()}>
            <table>
              <thead>
                <tr>
                  <th>{say('Ort', 'Place')}</th>
                  <th align="right">{say('Umsatz', 'Revenue')}</th>
                  <th align="right">{say('Änderung', 'Change')}</th>
                </tr>
              </thead>
              <tbody>
                {ROWS.map((row) => (
                  <tr key={row[0]}>
                    {row.map((cell, i) => (
                      <td key={cell} align={i ? 'right' : undefined}>
                        {cell}
                      </td>
                    ))}
                  </tr>
                ))}
              </tbody>
            </table>
          </TableTool>
          <div className="gl-charts">
            {CHARTS.map((data, i) => (
              <Chart key={i} data={data} labels={chartLabels()} locale={uiLocale()} onExport={saveBlob} />
            ))}
          </div>
          <ErrorBox
            labels={errorBoxLabels()}
            error={`Error: connect ETIMEDOUT 10.0.0.1:443\n${'    at Socket.connect (node:net:1204)\n'.repeat(6)}`}
          />
          <ErrorBox
            variant="line"
            labels={errorBoxLabels()}
            error={say('Diese Kachel ist abgelaufen.', 'This tile has expired.')}
          />
          <FoldRow
            open={fold}
            onToggle={() => setFold(!fold)}
            label={say('4 Nachrichten zwischen Agents', '4 messages between agents')}
          >
            <p>{say('Ich übernehme die Zahlen.', 'I’ll take the figures.')}</p>
          </FoldRow>
          <Meter used={82} limit={100} label={say('Kontext', 'Context')} />
          <JumpPill
            visible
            count={2}
            countLabel={say('2 neue Nachrichten', '2 new messages')}
            label={say('Zu neuesten Nachrichten', 'Jump to latest')}
            onClick={() => setStep(0)}
          />
          <JumpPill visible label={say('Zu neuesten Nachrichten', 'Jump to latest')} onClick={() => {}} />
        </div>
        <ComposerCard
          id="composer"
          attachments={
            <AttachmentTray
              note={say('Der Ordner wurde ausgelassen.', 'The folder was left out.')}
              noteIcon="info"
            >
              <AttachmentChip
                name="Skizze 1.png"
                size={48200}
                kind="image"
                preview={picture(210)}
                onRemove={() => {}}
              />
              <AttachmentChip name="Preise.xlsx" state="uploading" progress={0.4} onRemove={() => {}} />
              <AttachmentChip
                name="Film.mov"
                state="error"
                error={say('Größer als 20 MB', 'Larger than 20 MB')}
                onRemove={() => {}}
              />
            </AttachmentTray>
          }
          tools={
            <>
              <IconButton icon="plus" label={say('Datei anhängen', 'Attach file')} />
              <IconButton icon="at" label={say('Agent erwähnen', 'Mention agent')} />
              {spans.length > 0 && (
                <MarksNote
                  spans={spans}
                  labels={marksMenuLabels[currentLang()]}
                  typeLabel={() => 'Person'}
                  onReject={() => {}}
                  takeFocus={() => field.current?.focus()}
                />
              )}
            </>
          }
          end={<IconButton icon="mic" label={say('Diktieren', 'Dictate')} />}
          send={
            <SendButton
              mode={text ? 'send' : 'idle'}
              label={say('Senden', 'Send')}
              shortcut="↵"
              onClick={() => setText('')}
            />
          }
        >
          <MarksMirror fieldRef={field} text={text} spans={spans} />
          <textarea
            ref={field}
            rows={1}
            value={text}
            onChange={(event) => setText(event.target.value)}
            aria-label={say('Nachricht', 'Message')}
            placeholder={say('Nachricht an #marketing', 'Message #marketing')}
          />
        </ComposerCard>
      </div>
      <div className="gl-drop-area">
        <DropOverlay
          title={say('Dateien hier ablegen', 'Drop files here')}
          hint={say('Sie gehen an #marketing', 'They go to #marketing')}
        />
      </div>
      <Lightbox items={PICTURES} index={index} onIndexChange={setIndex} labels={{ count: '{i} / {n}' }} />
      {step !== null && (
        <CoachMark
          target={document.getElementById('composer')?.getBoundingClientRect() ?? null}
          side="top"
          art={<AgentAvatar brand size={44} pulse={step + 1} />}
          title={say('Schreib einfach los', 'Just write')}
          index={step}
          total={2}
          labels={{
            next: say('Weiter', 'Next'),
            back: say('Zurück', 'Back'),
            skip: say('Überspringen', 'Skip'),
            done: say('Fertig', 'Done'),
            step: say(`Schritt ${step + 1} von 2`, `Step ${step + 1} of 2`),
            dialog: say('Rundgang', 'Tour'),
          }}
          onNext={() => setStep(step === 0 ? 1 : null)}
          onBack={() => setStep(0)}
          onSkip={() => setStep(null)}
        >
          {say('Mit @ holst du einen Agent dazu.', 'Use @ to bring in an agent.')}
        </CoachMark>
      )}
    </Section>
  );
}
