import type { MultilingualText } from '../requests/wire-types';

/** Value from a list that the server manages. */
export interface PropertyTag {
  id: string | number;
  /** value that is stored; if it is missing, the id is stored */
  tagValue?: string | number;
  name?: MultilingualText;
}

/** Server of the lists. They are the same for all users, so no session is sent. */
interface TagSource {
  apiRoot: string;
  trackError(error: unknown): void;
}

/** Requests lists of values by name. If a request fails, the error is reported and the list is empty. */
export class PropertyTagsClient {
  constructor(private readonly source: TagSource) {}

  getTags(name: string): Promise<PropertyTag[]> {
    return this.getTagsFromServer(`getAllPropertyTagsByName/${encodeURIComponent(name)}`);
  }

  getTagsByParentName(parentName: string): Promise<PropertyTag[]> {
    return this.getTagsFromServer(`getAllTagsByParentName?tagParentName=${encodeURIComponent(parentName)}`);
  }

  async getTagsFromServer(path: string): Promise<PropertyTag[]> {
    try {
      const response = await fetch(this.source.apiRoot + path);
      if (response.status !== 200) throw new Error(await response.text());
      return (await response.json()).propertyTags ?? [];
    } catch (error) {
      this.source.trackError(error);
      return [];
    }
  }
}
