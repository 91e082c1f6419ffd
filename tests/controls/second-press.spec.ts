/*
 * Checks that the second of two presses in quick succession does nothing unless it lands on what
 * the first one pressed. The first test pairs hands, which press by mouse, touch or keyboard, with
 * stages, small pieces of HTML in a modal dialog on the workbench page. Handlers there add the
 * text of what was pressed to `window.pressed`, which is compared with the expected text. The
 * second test hands the benches, except the changing ones, to `pressAllTwice` and expects an empty
 * list. Both load the workbench first, because nothing in the stages themselves holds back a
 * press.
 */
import { expect, type Page, test } from '@playwright/test';
import { pressAllTwice } from '../support/trembling-hand';
import { openBench, WORKBENCH } from '../support/workbench';

test.use({ hasTouch: true });

/** Controls that change when they are pressed, so that a second press could hit something else. */
const stages = {
  'a row that goes': '<button onclick="press(this); this.remove()">1</button><button onclick="press(this)">2</button>',
  'rows that go': [1, 2, 3, 4].map((row) => `<button onclick="press(this); this.remove()">${row}</button>`).join(''),
  'a counter': '<button onclick="press(this)">+</button>',
  'a box': '<label>box <input type="checkbox" onchange="press(this.parentNode)"></label>',
  'what is covered': `<button onclick="press(this); this.insertAdjacentHTML('afterend', cover)">under</button>`,
  'an entry that comes': `<button onclick="press(this); this.outerHTML = entry; document.querySelector('textarea').focus()">1</button>`,
  'a view that is left': `<button onclick="press(this); this.parentNode.classList.add('is-passing')">1</button>`,
  'a form': '<form onsubmit="press(this); return false"><button>1</button></form>',
  'a link': '<a href="#:back" onclick="press(this); return false">1</a>',
  'two keys': '<p><button onclick="press(this)">a</button><button onclick="press(this)">b</button></p>',
};

type Hand = (page: Page, y: number, times: number) => Promise<void>;

/**
 * Works on the focused control, so the height goes unused. When held, the first down() is a real
 * press and later ones are repeats: 5 times means one press, four repeats and a single up(). The
 * stage needs a link or a button, or focus() would wait until the test times out.
 */
const keys =
  (key: string, isHeld = false): Hand =>
  async (page, _y, times) => {
    await page.keyboard.press('Shift');
    await page.locator('#stage :is(a, button)').first().focus();
    for (let time = 0; time < times; time++) await (isHeld ? page.keyboard.down(key) : page.keyboard.press(key));
    if (isHeld) await page.keyboard.up(key);
  };

/** Returns a hand that taps with a finger, with `apart` seconds between two taps. Each touch has its own time stamp, so
 *  that a slow machine doesn't turn a double tap into single ones. */
function taps(apart: number): Hand {
  return async (page, y, times) => {
    const screen = await page.context().newCDPSession(page);
    const start = Date.now() / 1000;
    for (let time = 0; time < times; time++) {
      // On 'two keys', whose buttons are 45 pixels wide, four taps fall on x = 40, 43, 46 and 49,
      // two on `a` and two on `b`, hence 'aabb'.
      const at = { x: 40 + 3 * time, y };
      // In seconds, as the protocol expects. With `apart` 0.2, three taps start at 0, 0.2 and 0.4
      // seconds, however long the sends take.
      const timestamp = start + apart * time;
      await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at], timestamp });
      await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp: timestamp + 0.03 });
    }
    await screen.detach();
  };
}

const hands = {
  mouse: (page, y, times) => page.mouse.click(40, y, { clickCount: times }),
  // Moves between two presses, so browsers count each press as a single one.
  'a mouse that slips': async (page, y, times) => {
    for (let time = 0; time < times; time++) await page.mouse.click(40 + 3 * time, y);
  },
  'a mouse in a steady rhythm': async (page, y, times) => {
    const screen = await page.context().newCDPSession(page);
    const start = Date.now() / 1000;
    // Press and release of one round share a time stamp and a count: four rounds lie at 0, 0.4,
    // 0.8 and 1.2 seconds, with counts from 1 to 4.
    for (let time = 0; time < times; time++)
      for (const type of ['mousePressed', 'mouseReleased'] as const)
        await screen.send('Input.dispatchMouseEvent', {
          type,
          x: 40,
          y,
          button: 'left',
          clickCount: time + 1,
          timestamp: start + 0.4 * time,
        });
    await screen.detach();
  },
  finger: taps(0.2),
  'a finger in a steady rhythm': taps(0.4),
  Enter: keys('Enter'),
  Space: keys('Space'),
  'Enter, held': keys('Enter', true),
} satisfies Record<string, Hand>;

/**
 * Hand, number of presses, stage, and the texts of the controls that answered, joined in order.
 * Four steady presses on rows that go give '12', so two were held back, while five on a counter
 * give '+++++' because the control stays the same. The label's text is 'box ' with its space, so
 * two changes read 'box box '.
 */
const cases: [keyof typeof hands, number, keyof typeof stages, string][] = [
  ['mouse', 3, 'a row that goes', '1'],
  ['a mouse in a steady rhythm', 4, 'rows that go', '12'],
  ['mouse', 2, 'what is covered', 'under'],
  ['mouse', 5, 'a counter', '+++++'],
  ['mouse', 2, 'an entry that comes', '1'],
  ['a mouse that slips', 3, 'a row that goes', '1'],
  ['a mouse that slips', 4, 'two keys', 'aabb'],
  ['mouse', 2, 'a view that is left', '1'],
  ['mouse', 2, 'a box', 'box box '],
  ['mouse', 3, 'a form', '1'],
  ['mouse', 2, 'a link', '1'],
  ['finger', 3, 'a row that goes', '1'],
  ['a finger in a steady rhythm', 4, 'rows that go', '12'],
  ['finger', 2, 'what is covered', 'under'],
  ['finger', 5, 'a counter', '+++++'],
  ['finger', 2, 'a view that is left', '1'],
  ['finger', 2, 'a box', 'box box '],
  ['finger', 3, 'a form', '1'],
  ['finger', 2, 'a link', '1'],
  ['finger', 4, 'two keys', 'aabb'],
  ['Enter', 2, 'a row that goes', '1'],
  ['Enter', 5, 'a counter', '+++++'],
  ['Space', 2, 'a row that goes', '1'],
  ['Enter, held', 5, 'a row that goes', '1'],
  ['Enter', 2, 'a view that is left', '1'],
  ['Enter', 3, 'a form', '1'],
  ['Enter, held', 5, 'a link', '1'],
];

test('of two presses together, the second counts only on what the first one pressed', async ({ page }) => {
  await page.goto(WORKBENCH);
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible();
  for (const [index, [hand, times, stage, expected]] of cases.entries())
    await test.step(`${hand}, ${times} times: ${stage}`, async () => {
      // Puts each case at another place, so that its presses are far from the previous ones.
      const top = 50 * (index % 15);
      await page.evaluate(
        ([html, top]) => {
          document.querySelector('#stage')?.remove();
          const stage = document.createElement('dialog');
          stage.id = 'stage';
          stage.style.cssText = `margin: ${top}px 0; padding: 0; border: 0`;
          stage.innerHTML = `<style>
            #stage > :not(style) { display: block; margin: 0; width: 200px; height: 40px }
            #stage > .cover { position: absolute; top: 0 }
            #stage :is(form, p) button { width: 45px; height: 40px }
          </style>${html}`;
          // Appended first, because showModal() throws on a dialog outside the document. As a
          // modal, it lies above the workbench and makes the rest of the page inert.
          document.body.append(stage);
          stage.showModal();
          const pressed: string[] = [];
          const press = (control: HTMLElement) => {
            // Reads the text at once, since some handlers remove or replace the control right
            // after this call.
            pressed.push(control.textContent);
            // Moves the focus to the next button, as a list does after one of its rows was removed.
            setTimeout(() => stage.contains(document.activeElement) || stage.querySelector('button')?.focus());
          };
          // Inline handlers find these names on `window`. The fresh `pressed` array empties the
          // list for each case. In it, 'left' would show that the textarea lost its focus.
          Object.assign(window, {
            cover: '<button class="cover" onclick="press(this)">over</button>',
            entry: '<p></p><textarea onblur="press(this)">left</textarea>',
            press,
            pressed,
          });
        },
        [stages[stage], top] as const,
      );
      // The first control is 40 pixels high, so this is its middle.
      await hands[hand](page, top + 20, times);
      const pressed = await page.evaluate(() => (window as unknown as { pressed: string[] }).pressed);
      expect(pressed.join('')).toBe(expected);
    });
});

/** Benches whose controls change their own texts when they are pressed. The test would take that for another
 *  control. */
const changing = ['ListView', 'VemoAvatarImage'];

test('a double press on any control of the workbench does one thing', async ({ page }) => {
  test.setTimeout(180_000);
  await page.goto(WORKBENCH);
  const links = page.locator('nav a[href^="#"]');
  await expect(links.first()).toBeVisible();
  const names = (await links.allTextContents()).map((name) => name.trim());
  await openBench(page, names[0]!);
  for (const name of names.filter((one) => !changing.includes(one)))
    await test.step(name, async () => {
      const begin = () =>
        page.evaluate(async (bench) => {
          const until = async (isReady: () => unknown) => {
            // Gives up without an error after 200 waits of 5 milliseconds.
            for (let time = 0; time < 200 && !isReady(); time++) await new Promise((resolve) => setTimeout(resolve, 5));
          };
          const isShown = () => document.querySelector('h1')?.textContent === bench;
          for (const dialog of document.querySelectorAll('dialog')) dialog.close();
          // Opens another bench in between, so that this one is drawn again.
          location.hash = bench === 'Rows' ? 'Fields' : 'Rows';
          // Without this wait, the old heading would satisfy the next one before anything was
          // drawn again.
          await until(() => !isShown());
          location.hash = bench;
          await until(() => isShown() && document.querySelector('main section'));
        }, name);
      expect(await pressAllTwice(page, 'main', begin)).toEqual([]);
    });
});
