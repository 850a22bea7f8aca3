#include "macros/Names.h"

#include "base/Text.h"
#include "com/SafeArray.h"
#include "macros/Conditions.h"
#include "macros/Machine.h"

namespace macros {

using syntax::ProcedureKind;

namespace {

/// Of all arrays that are declared with their size. Larger ones are made with ReDim.
constexpr std::size_t mostDeclaredBytes = std::size_t(1) << 27;

struct BaseType {
  std::string_view name;
  VARTYPE type;
};
constexpr BaseType baseTypes[] = {
    {"Variant", VT_VARIANT}, {"Any", VT_VARIANT},     {"Byte", VT_UI1},
    {"Boolean", VT_BOOL},    {"Integer", VT_I2},      {"Long", VT_I4},
    {"LongPtr", VT_I4},      {"LongLong", VT_I8},     {"Single", VT_R4},
    {"Double", VT_R8},       {"Currency", VT_CY},     {"Date", VT_DATE},
    {"String", VT_BSTR},     {"Object", VT_DISPATCH}, {"IUnknown", VT_DISPATCH},
};

VARTYPE typeOfSuffix(char suffix) {
  switch (suffix) {
    case '%':
      return VT_I2;
    case '&':
      return VT_I4;
    case '!':
      return VT_R4;
    case '#':
      return VT_R8;
    case '@':
      return VT_CY;
    case '$':
      return VT_BSTR;
    default:
      return VT_VARIANT;
  }
}

std::string keyIn(const Module& module, std::string_view name) {
  return keyOf(module.name) + "." + keyOf(name);
}

}  // namespace

std::string keyOf(std::string_view name) {
  return toLower(name);
}

Names::Names(Program& program, const Surroundings& surroundings)
    : program_(program), surroundings_(surroundings) {}

ClassModule* Names::classOf(const Module& module) const {
  for (const auto& each : program_.classes) {
    if (&each->module == &module) return each.get();
  }
  return nullptr;
}

void Names::declare() {
  for (const auto& module : program_.modules) {
    Meaning meaning{.kind = Meaning::Kind::module, .module = module.get()};
    if (module->host) program_.listeners.push_back({module->hostName, module.get()});
    if (module->kind == Module::Kind::classModule) {
      program_.classes.push_back(std::make_unique<ClassModule>(*module));
      if (module->source.isPredeclared) {
        meaning.kind = Meaning::Kind::variable;
        meaning.type = {
            .value = VT_DISPATCH, .isNew = true, .module = program_.classes.back().get()};
        meaning.where = operandIn(Room::variables, program_.variables.size());
        program_.variables.push_back(VARIANT::nothing());
      }
    }
    public_.emplace(keyOf(module->name), std::move(meaning));
  }
  for (const auto step : {&Names::declareTypes, &Names::declareConstants, &Names::declareVariables,
                          &Names::declareProcedures}) {
    for (const auto& module : program_.modules) {
      at_ = module.get();
      (this->*step)(*module);
    }
  }
  for (const auto& type : program_.classes) type->offer();
}

void Names::add(const Module& module, std::string_view name, Position at, Meaning meaning,
                bool isPublic) {
  const std::string key = keyOf(name);
  const auto [place, isNew] = tables_[&module].emplace(key, meaning);
  const bool isProperty =
      meaning.kind == Meaning::Kind::procedure && place->second.kind == Meaning::Kind::procedure;
  if (!isNew && !isProperty) refuse(at, "twice", name);
  // Of a class everybody knows the enumerations alone.
  if (!isPublic ||
      (module.kind != Module::Kind::standard && meaning.kind != Meaning::Kind::constant))
    return;
  const auto [known, isFirst] = public_.emplace(key, meaning);
  // A variable may be called like its class.
  const Meaning& other = known->second;
  if (!isFirst && other.kind == Meaning::Kind::module &&
      other.module->kind == Module::Kind::classModule)
    known->second = std::move(meaning);
}

// ---- Types

void Names::declareTypes(Module& module) {
  for (const syntax::Record& record : module.source.records) {
    const std::string key = record.isPublic && !records_.contains(keyOf(record.name))
                                ? keyOf(record.name)
                                : keyIn(module, record.name);
    if (!records_.emplace(key, Names::Record{&record, &module, {}}).second)
      refuse(record.at, "twice", record.name);
  }
  for (const syntax::Enumeration& enumeration : module.source.enumerations)
    enumerations_.emplace(keyOf(enumeration.name), true);
}

Type Names::recordNamed(const Module& module, std::string_view name, Position at) {
  auto found = records_.find(keyIn(module, name));
  if (found == records_.end()) found = records_.find(keyOf(name));
  if (found == records_.end()) return {};
  Record& record = found->second;
  if (record.type.record) return record.type;
  if (record.isAsked) refuse(at, "circle", name);
  record.isAsked = true;
  auto type = std::make_shared<com::RecordType>();
  auto fields = std::make_shared<std::vector<Type>>();
  type->name = record.source->name;
  for (const syntax::Variable& field : record.source->fields) {
    fields->push_back(typeOf(*record.module, field));
    type->fields.push_back(field.name);
    type->initial.push_back(initialOf(*record.module, field, fields->back()));
  }
  record.type.value = VT_RECORD;
  record.type.record = std::move(type);
  record.type.fields = std::move(fields);
  return record.type;
}

Type Names::typeOf(const Module& module, const syntax::TypeName& name, char suffix, Position at) {
  Type type;
  if (name.name.empty()) {
    type.value = typeOfSuffix(suffix);
    return type;
  }
  for (const BaseType& base : baseTypes) {
    if (com::sameName(base.name, name.name)) {
      type.value = base.type;
      if (name.length) {
        const std::int32_t length = constant(module, *name.length).toInteger();
        if (length < 1 || length > 65535) refuse(at, "length");
        type.length = length;
      }
      return type;
    }
  }
  if (const Type record = recordNamed(module, name.name, at); record.record) return record;
  if (enumerations_.contains(keyOf(name.name)) || surroundings_.enumerationNamed(name.name)) {
    type.value = VT_I4;
    return type;
  }
  type.value = VT_DISPATCH;
  for (const auto& own : program_.classes) {
    if (!com::sameName(own->module.name, name.name)) continue;
    type.module = own.get();
    return type;
  }
  if (const auto record = surroundings_.recordNamed(name.name)) {
    type.value = VT_RECORD;
    type.record = record;
    auto fields = std::make_shared<std::vector<Type>>();
    for (const VARIANT& initial : record->initial) {
      fields->push_back({.value = initial.type() == VT_EMPTY ? VT_VARIANT : initial.type()});
    }
    type.fields = std::move(fields);
    return type;
  }
  type.objects = surroundings_.classNamed(name.name);
  if (!type.objects && !surroundings_.canMake(name.name)) refuse(at, "type", name.name);
  return type;
}

Type Names::typeOf(const Module& module, const syntax::Variable& variable) {
  Type type = typeOf(module, typeNameOf(module, variable.type, variable.suffix, variable.name),
                     variable.suffix, variable.at);
  if (variable.type.isNew && !type.module && !type.objects)
    refuse(variable.at, "unexpected", "New");
  type.isNew = variable.type.isNew;
  type.isArray = variable.isArray;
  type.isFixed = !variable.bounds.empty();
  return type;
}

syntax::TypeName Names::typeNameOf(const Module& module, const syntax::TypeName& type, char suffix,
                                   std::string_view name) {
  const auto letter = name.empty() ? std::string_view::npos : std::size_t((name[0] | 0x20) - 'a');
  if (!type.name.empty() || suffix != 0 || letter >= module.source.typesOfLetters.size())
    return type;
  syntax::TypeName known = type;
  known.name = module.source.typesOfLetters[letter];
  return known;
}

Type Names::typeOf(const com::TypeInfo& info) {
  Type type;
  type.value = VARTYPE(info.type & ~VT_ARRAY);
  type.isArray = info.type & VT_ARRAY;
  if (info.objects) type.objects = &info.objects();
  return type;
}

// ---- Values

VARIANT Names::initialOf(const Type& type) {
  VARIANT element;
  if (type.length > 0)
    element = std::u16string(std::size_t(type.length), u'\0');
  else if (type.value == VT_RECORD)
    element = com::Record(type.record);
  else if (type.value == VT_BSTR)
    element = BSTR();
  else if (type.value == VT_DISPATCH)
    element = VARIANT::nothing();
  else if (type.value != VT_VARIANT && type.value != VT_EMPTY)
    element = VARIANT(0.0).to(type.value);
  if (!type.isArray) return element;
  return SAFEARRAY(com::ArrayContent(type.value, {}, std::move(element)));
}

VARIANT Names::initialOf(const Module& module, const syntax::Variable& variable, const Type& type) {
  VARIANT initial = initialOf(type);
  if (!type.isFixed) return initial;

  std::vector<com::ArrayBound> bounds;
  std::size_t bytes = std::max<std::size_t>(com::packedSize(type.value), 1);
  if (com::packedSize(type.value) == 0) bytes = sizeof(VARIANT);
  for (const syntax::Range& range : variable.bounds) {
    const std::int64_t lower =
        range.lower ? constant(module, *range.lower).toInteger() : module.source.lowest;
    const std::int64_t upper = constant(module, *range.upper).toInteger();
    if (upper < lower) refuse(variable.at, "bounds");
    bounds.push_back({std::int32_t(lower), std::uint32_t(upper - lower + 1)});
    if (bounds.back().count > mostDeclaredBytes / bytes) refuse(variable.at, "too-large");
    bytes *= bounds.back().count;
  }
  declaredBytes_ += bounds.empty() ? 0 : bytes;
  if (declaredBytes_ > mostDeclaredBytes) refuse(variable.at, "too-large");
  const VARIANT& element = initial.arrayContent().initial;
  return SAFEARRAY(com::ArrayContent(type.value, std::move(bounds), element));
}

VARIANT Names::constant(const Module& module, const syntax::Expression& expression) {
  VARIANT kept;
  return constantValue(expression, [&](std::string_view name) -> const VARIANT* {
    Meaning meaning;
    if (locals_ && locals_->contains(keyOf(name)))
      meaning = locals_->at(keyOf(name));
    else
      meaning = find(module, name);
    if (meaning.kind != Meaning::Kind::constant) return nullptr;
    kept = meaning.value;
    return &kept;
  });
}

VARIANT Names::valueOf(PendingConstant& pending) {
  if (pending.value) return *pending.value;
  if (pending.isAsked) refuse(pending.at, "circle", pending.name);
  pending.isAsked = true;
  VARIANT value;
  if (pending.expression) {
    value = constant(*pending.module, *pending.expression);
  } else {
    const VARIANT before = pending.previous
                               ? valueOf(const_cast<PendingConstant&>(*pending.previous))
                               : VARIANT(std::int32_t(-1));
    value = std::int32_t(std::uint32_t(before.toInteger()) + 1);
  }
  try {
    pending.value = converted(value, pending.type);
  } catch (const com::Error&) {
    refuse(pending.at, "constant");
  }
  return *pending.value;
}

void Names::addConstant(const Module& module, std::string_view name, PendingConstant constant,
                        bool isPublic) {
  const Position at = constant.at;
  constant.name = name;
  // A key of its own: constants of the same name in two modules are two.
  constants_[keyIn(module, name)] = std::make_unique<PendingConstant>(std::move(constant));
  add(module, name, at, {.kind = Meaning::Kind::constant, .module = &module}, isPublic);
}

void Names::declareConstants(Module& module) {
  for (const syntax::Constant& constant : module.source.constants) {
    const Type type = typeOf(module, constant.type, constant.suffix, constant.at);
    addConstant(
        module, constant.name,
        {.expression = constant.value.get(), .module = &module, .at = constant.at, .type = type},
        constant.isPublic);
  }
  for (const syntax::Enumeration& enumeration : module.source.enumerations) {
    const PendingConstant* previous = nullptr;
    for (const syntax::Enumeration::Member& member : enumeration.members) {
      addConstant(module, member.name,
                  {.expression = member.value.get(),
                   .previous = previous,
                   .module = &module,
                   .at = member.at,
                   .type = {.value = VT_I4}},
                  enumeration.isPublic);
      previous = constants_[keyIn(module, member.name)].get();
    }
  }
}

void Names::declareVariables(Module& module) {
  // Also those that nobody uses must have a value.
  for (const syntax::Constant& constant : module.source.constants) findIn(module, constant.name);
  ClassModule* const type = classOf(module);
  for (const syntax::Variable& variable : module.source.variables) {
    Meaning meaning{.kind = Meaning::Kind::variable, .type = typeOf(module, variable)};
    auto& values = type ? type->fields : program_.variables;
    meaning.where = operandIn(type ? Room::fields : Room::variables, values.size());
    values.push_back(initialOf(module, variable, meaning.type));
    if (variable.hasEvents) {
      meaning.listener = int(program_.listeners.size());
      program_.listeners.push_back({variable.name, &module});
    }
    if (type && variable.isPublic) {
      type->publicFields.push_back(
          {variable.name, values.size() - 1, meaning.type, meaning.listener, variable.isDefault});
    }
    add(module, variable.name, variable.at, meaning, variable.isPublic);
  }
}

void Names::declareProcedures(Module& module) {
  for (const syntax::Procedure& source : module.source.procedures) {
    auto& procedure = *module.procedures.emplace_back(std::make_unique<macros::Procedure>());
    procedure.source = &source;
    procedure.module = &module;
    procedure.name = source.name;
    procedure.kind = source.kind;
    const bool gives = source.kind == ProcedureKind::function || source.kind == ProcedureKind::get;
    procedure.type = typeOf(module, typeNameOf(module, source.type, source.suffix, source.name),
                            source.suffix, source.at);
    procedure.type.isArray = source.isArray;
    if (!gives) procedure.type = {.value = VT_EMPTY};
    for (const syntax::Parameter& parameter : source.parameters) {
      auto& known = procedure.parameters.emplace_back();
      known.name = parameter.variable.name;
      known.type = typeOf(module, parameter.variable);
      known.isByValue = parameter.isByValue;
      known.isOptional = parameter.isOptional;
      known.takesRest = parameter.takesRest;
      if (parameter.preset)
        known.preset = converted(constant(module, *parameter.preset), known.type);
      else if (!known.type.isAny())
        known.preset = initialOf(module, parameter.variable, known.type);
    }
    for (const auto& other : module.procedures) {
      const bool isTwin = com::sameName(other->name, source.name) && other.get() != &procedure;
      const auto isProperty = [](ProcedureKind kind) { return kind >= ProcedureKind::get; };
      if (isTwin &&
          (other->kind == source.kind || !isProperty(other->kind) || !isProperty(source.kind)))
        refuse(source.at, "twice", source.name);
    }
    procedure.number = program_.procedures.size();
    program_.procedures.push_back(&procedure);
    add(module, source.name, source.at, {.kind = Meaning::Kind::procedure, .module = &module},
        source.isPublic);
  }
  if (ClassModule* const type = classOf(module)) {
    type->initialize = module.find("Class_Initialize", ProcedureKind::sub);
    type->terminate = module.find("Class_Terminate", ProcedureKind::sub);
    for (const std::string& name : module.source.implemented) {
      const Type implemented = typeOf(module, {.name = name, .length = {}}, 0, {1, 1});
      if (!implemented.module) refuse({1, 1}, "type", name);
      type->implemented.push_back(implemented.module);
    }
  }
}

// ---- Finding

Meaning Names::findIn(const Module& module, std::string_view name) {
  const Table& table = tables_[&module];
  const auto found = table.find(keyOf(name));
  if (found == table.end()) return {};
  Meaning meaning = found->second;
  if (meaning.kind == Meaning::Kind::constant) {
    PendingConstant& pending = *constants_.at(keyIn(*meaning.module, name));
    meaning.value = valueOf(pending);
  }
  return meaning;
}

Meaning Names::find(const Module& module, std::string_view name) {
  if (Meaning own = findIn(module, name); own.kind != Meaning::Kind::none) return own;
  if (module.host) {
    if (const com::Member* member = module.host->GetTypeInfo().find(name)) {
      return {.kind = Meaning::Kind::member, .where = operandOf(module.host), .member = member};
    }
  }
  if (const auto found = public_.find(keyOf(name)); found != public_.end()) {
    const Meaning& meaning = found->second;
    const bool isConstant = meaning.kind == Meaning::Kind::constant;
    return isConstant ? findIn(*meaning.module, name) : meaning;
  }
  return findOutside(name);
}

Meaning Names::findOutside(std::string_view name) {
  if (const VARIANT* value = surroundings_.constant(name))
    return {.kind = Meaning::Kind::constant, .value = *value};
  const Surroundings::Found outside = surroundings_.find(name);
  if (!outside.object) return {};
  Meaning meaning{.kind = outside.member ? Meaning::Kind::member : Meaning::Kind::object,
                  .type = {.value = VT_DISPATCH, .objects = &outside.object->GetTypeInfo()},
                  .where = operandOf(outside.object),
                  .member = outside.member};
  return meaning;
}

Operand Names::operandOf(const VARIANT& constant) {
  std::string key = std::to_string(constant.type()) + ":";
  if (constant.type() == VT_BSTR)
    key += toUtf8(constant.text());
  else
    key += std::to_string(constant.whole());
  const auto [place, isNew] = constantPlaces_.emplace(key, Operand(program_.constants.size()));
  if (isNew) program_.constants.push_back(constant);
  return operandIn(Room::constants, place->second);
}

}  // namespace macros
