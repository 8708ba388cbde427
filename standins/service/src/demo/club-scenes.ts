/*
 * Holds the conversations of the rowing club, in its channels and in two direct conversations. A
 * scene names a channel by id, says when it takes place and lists its lines, which `say` and
 * `note` build from a speaker or an event plus options such as files, work steps and a thread.
 * Some of these texts are also looked up from elsewhere: the board finds its cards for the party
 * and the entry fees by the words with which a message here begins.
 */
import { note, type Scene, say } from './script';

/**
 * Keep the openings “Summer party” in `socials` and “Entries are in” in `regatta`, and let no
 * earlier message in those channels begin the same way, or the cards lose their message or attach
 * to another. Figures recur and should be changed together: the £186.00 is in Penny's message, in
 * her work step and in the summary of the card for the fees, and the wind of 4 to 14 kn is in both
 * the table and the step above it. `say` takes a short name such as `finn`, but the data passed to
 * `note` needs the full id, `a_finn`.
 */
export const clubScenes: Scene[] = [
  {
    channel: 'general',
    at: [7, '18:30'],
    lines: [
      say(
        'sofia',
        'Welcome to the new season, everyone! The boats are washed, the kettle works again, and the river is exactly where we left it.',
      ),
      say('ben', 'I can confirm the kettle. I can’t confirm the milk.'),
      say('paul', 'Milk’s on me. See you Saturday at nine.', { after: 12 }),
    ],
  },
  {
    channel: 'general',
    at: [2, '20:05'],
    lines: [
      say('mira', 'This is what you missed at six this morning. Worth every cold finger.', {
        files: ['river-picture'],
      }),
      say('sofia', 'That’s going on the website.', { after: 4 }),
      say('ben', 'Beautiful. I was asleep and I regret nothing.', { after: 31 }),
    ],
  },
  {
    channel: 'training',
    at: [1, '19:00'],
    lines: [
      say(
        'skip',
        'Saturday looks good:\n\n| Time | Wind | Tide | Verdict |\n|---|---|---|---|\n| 07:00 | 4 kn | rising | perfect |\n| 09:00 | 7 kn | high | good |\n| 11:00 | 14 kn | falling | beginners stay in |\n\nI’ve put the eight out at **07:00** and both fours at **09:00**.',
        {
          work: [
            ['Read the forecast', 'Wind 4 to 14 kn'],
            ['Check the tide table', 'High water 09:12'],
          ],
          meta: { topic_label: 'Saturday' },
          thread: [
            say('ben', 'Is 09:00 the new 07:00? Asking for a friend who is me.'),
            say('skip', 'For you, yes. You’re in the second four, seat three.', {
              meta: { topic_label: 'Saturday' },
            }),
            say('ben', 'This is why I trust machines.', { after: 2 }),
          ],
        },
      ),
      say('mira', 'Could someone lend me gloves? Mine are still in Kiel.', { after: 25 }),
      say('sofia', 'Second shelf in the changing room, help yourself.', { after: 8 }),
    ],
  },
  {
    channel: 'regatta',
    at: [3, '12:00'],
    lines: [
      say(
        'finn',
        'Entries are in. Crews so far:\n\n1. **Women’s four**: Sofia, Mira, Hannah, Ayo\n2. **Mixed double**: Paul and Mira\n3. **Novice eight**: seven people and a promise\n\n@penny could you check whether the entry fees have gone out?',
        { work: [['Submit the entries', '3 crews accepted']] },
      ),
      say('penny', 'Paid this morning: £186.00. That leaves **£412.50** in the regatta pot.', {
        after: 1,
        work: [['Look at the account', '£186.00 paid']],
      }),
      say('paul', 'Who’s the promise?', { after: 14 }),
      say('ben', 'Me. I promised.', { after: 3 }),
    ],
  },
  {
    channel: 'boathouse',
    at: [5, '17:45'],
    lines: [
      say('ben', 'The door of bay two sticks again. Lift and push, don’t kick.'),
      say('paul', 'I’ve ordered a new hinge.', { after: 55 }),
      say('sofia', 'And I’ve put up a sign that says “lift and push, don’t kick”. Under the old one.', {
        after: 10,
      }),
    ],
  },
  {
    channel: 'treasury',
    at: [4, '09:00'],
    lines: [
      say(
        'penny',
        '38 of 41 members have paid this quarter’s fee. I’ve sent the other three a friendly note.',
        { work: [['Match the payments', '38 of 41']] },
      ),
      say('sofia', 'One of the three is me, isn’t it?', { after: 16 }),
      say('penny', 'I’d rather not say in public. But yes.', { after: 1 }),
    ],
  },
  {
    channel: 'socials',
    at: 100,
    lines: [
      say('paul', 'Summer party: barbecue or pancakes?'),
      say('mira', 'Pancakes on the barbecue.', { after: 2 }),
      say(
        'finn',
        'Both then. I’ve pencilled in the first Saturday in June and asked the neighbours whether music until ten is all right.',
        { after: 2, work: [['Check the calendar', 'First Saturday in June is free']] },
      ),
      note(
        {
          kind: 'context_compacted',
          agent_id: 'a_finn',
          agent_ids: ['a_finn'],
          pre_tokens: 151_000,
          post_tokens: 8_600,
        },
        { after: 5 },
      ),
    ],
  },
  {
    channel: 'dm-mira-skip',
    at: [1, '21:00'],
    lines: [
      say('mira', 'Which boat am I in on Saturday?'),
      say('skip', 'The women’s four, seat two, at **09:00**. You’ll be back in time for your train.'),
    ],
  },
  {
    channel: 'dm-paul-finn',
    at: [3, '12:40'],
    lines: [
      say('paul', 'Do we have a trailer for the regatta?'),
      say('finn', 'Yes, borrowed from the school until Monday. It needs a 13-pin plug, and yours has one.'),
    ],
  },
];
