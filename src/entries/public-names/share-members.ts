/** Adds members of a service to `owner`. Replacing a member on `owner` also replaces it in the service. */
export function shareMembers<Service extends object>(
  owner: object,
  service: Service,
  ...names: (keyof Service & string)[]
): void {
  for (const name of names)
    Object.defineProperty(owner, name, {
      configurable: true,
      enumerable: true,
      get() {
        const member = service[name];
        return typeof member === 'function' ? member.bind(service) : member;
      },
      set: (member) => void Reflect.set(service, name, member),
    });
}
