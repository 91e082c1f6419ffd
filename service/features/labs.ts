/*
 * Serves the catalogue of lab tests and stores panels that a person has scanned. Scanning only
 * returns a sheet; a panel is stored when `addCustomLabResult` receives it, and
 * `updateCustomPanel` can change it afterwards. Both writes go through `resultsOf`, which opens
 * the lab results as child records of one profile.
 */
import type { LabResult, LabSheetScan } from '../../src/profile/model/lab-results';
import { inLanguage } from '../demo/texts';
import type { Fields } from '../entities/fields';
import { collection } from '../entities/kinds';
import { languageOf } from '../http/languages';
import { pathValues } from '../http/path-values';
import { readForm } from '../http/read-form';
import { Refusal } from '../http/refusal';
import { aboutTests } from '../labs/about-tests';
import { catalogueItem, favouriteItems } from '../labs/catalogue';
import { labSheet } from '../labs/lab-sheet';
import type { Person } from '../world';
import type { Feature } from '.';

const missing = () => new Refusal(404, 'This record does not exist.');

/** Returns the lab results in a person's profile. Throws if the profile belongs to somebody else. */
function resultsOf(person: Person, profileId: string) {
  const record = collection(person, 'profile').find(profileId);
  if (!record) throw missing();
  return collection(person, 'profile', { record, service: 'labResult' });
}

type CustomPanel = Pick<LabResult, 'dateCreated'> & { profile: string; values: Fields[] };

/** Routes for the catalogue of lab tests, and for panels read from a scanned lab sheet. All other lab results use the
 *  general routes for records. */
export const labs: Feature = (app) => {
  app.get<{ Params: { id: string } }>('/api/v1/labPanels/:id', (request) => {
    const item = catalogueItem(Number(request.params.id), languageOf(request));
    if (!item) throw missing();
    return item;
  });
  app.get('/api/v1/favoritePanels', (request) => favouriteItems(languageOf(request)));
  app.get('/api/v1/labPanelReference/*', (request) => {
    // Indexes 0 to 2 hold `api`, `v1` and the route's name, so index 3 is the list of tests.
    const refs = pathValues(request.raw.url!)[3] as { test: number }[];
    // `flatMap` drops the empty array of a test without a description. Three tests of which one is
    // unknown give two entries, so positions in the reply needn't match those in the request.
    return refs.flatMap(({ test }) => {
      const about = aboutTests[test];
      return about ? { description: inLanguage(about, languageOf(request)) } : [];
    });
  });

  app.post('/api/v1/scanLabFile', async (request) => {
    const { files } = await readForm(request);
    // This covers a form without a file as well as an empty file. The picture's content has no
    // influence on the sheet, which depends on the patient's language alone.
    if (!files[0]?.bytes.length) throw new Refusal(400, 'There is no picture of a lab sheet.');
    return labSheet(request.patient.language);
  });
  app.post<{ Body: CustomPanel & { panel: LabSheetScan & { panel: string } } }>(
    '/api/v1/addCustomLabResult',
    ({ body, person }) => {
      const { dateCreated, panel, profile, values } = body;
      return resultsOf(person, profile).add({
        id: 0,
        name: panel.panel,
        isPanel: true,
        isActive: true,
        dateCreated,
        values,
      });
    },
  );
  app.post<{ Body: CustomPanel & { panelId: string } }>('/api/v1/updateCustomPanel', ({ body, person }) => {
    const { dateCreated, panelId, profile, values } = body;
    const results = resultsOf(person, profile);
    // The search stays inside the given profile, so the id of a panel in another profile ends with
    // 404.
    const record = results.find(panelId);
    if (!record) throw missing();
    // The date is passed on only if the request has one, so `update` never receives an `undefined`
    // date.
    return results.update(record, { values, ...(dateCreated && { dateCreated }) });
  });
};
