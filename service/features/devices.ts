import type { Feature } from '.';

interface NewDevice {
  oldDeviceToken: string | null;
  newDeviceToken: string;
  devicePlatform: 1 | 2;
}

/** Stores the push tokens of the patient's devices. This service can't send notifications to real phones, only to the
 *  simulated phones in `world.phones`. A simulated phone is a browser page that shows the phone's application. */
export const devices: Feature = (app, world) => {
  app.post<{ Body: NewDevice }>('/api/v1/device', ({ patient, body }, reply) => {
    patient.devices.delete(body.oldDeviceToken ?? '');
    patient.devices.set(body.newDeviceToken, body);
    patient.connect(body.newDeviceToken, world.phones.get(body.newDeviceToken));
    return reply.send();
  });
  app.delete<{ Params: { token: string } }>('/api/v1/device/:token', ({ patient, params }) => {
    patient.devices.delete(params.token);
    patient.listeners.delete(world.phones.get(params.token)!);
    return {};
  });

  app.post<{ Body: { endpoint: string } }>('/api/v1/subscribe-push', ({ patient, body }) => {
    patient.devices.set(body.endpoint, body);
    return {};
  });
  app.post<{ Body: { endpoints: string[] } }>('/api/v1/unsubscribe-push', ({ patient, body }) => {
    for (const endpoint of body.endpoints) patient.devices.delete(endpoint);
    return {};
  });
  app.post<{ Params: { token: string }; Body: { enabled: boolean } }>(
    '/api/v1/update-web-token/:token',
    ({ patient, params, body }) => {
      if (body.enabled) patient.devices.set(params.token, body);
      else patient.devices.delete(params.token);
      return {};
    },
  );
  app.get('/api/v1/check-apple-pass', ({ patient }) => ({ hasPass: patient.hasApplePass }));
  for (const path of ['/safari-push', '/safari-push/*']) app.all(path, () => ({}));
};
